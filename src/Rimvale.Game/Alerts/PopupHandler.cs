namespace Rimvale.Game;

/// <summary>The game's alerts, which it shows one after the other. There is no screen for them yet.</summary>
public abstract class PopupHandler
{
    public abstract void CreateAlert(Alert alert);
}

/// <summary>Something that the player must know before they go on.</summary>
/// <param name="Description">The text, in the player's language.</param>
/// <param name="AnalyticsId">The name under which analytics count the alert.</param>
/// <param name="Buttons">The ids of the buttons, which are the keys of their texts too.</param>
/// <param name="OnClosed">Hears the id of the button that closed the alert; an empty one when no button did.</param>
public sealed record Alert(
    string Description, string Title, string AnalyticsId, IReadOnlyList<string> Buttons, Action<string>? OnClosed = null);
