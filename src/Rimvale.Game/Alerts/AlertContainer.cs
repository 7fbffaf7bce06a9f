namespace Rimvale.Game;

/// <summary>Something that the player must know or decide before they go on: <c>new("Alert_Want_To_Quit", ["no", "yes"], answer => …)</c>.</summary>
/// <param name="Description">What it says.</param>
/// <param name="Buttons">The answers that the player can give. Without any, they can only close it.</param>
/// <param name="CallBack">
/// Called once with the id of the button that was pressed. Whoever closes the alert otherwise answers "cancel", "no" or "close", and the game
/// itself "OnForceClose".
/// </param>
public sealed record AlertContainer(Wording Description, IReadOnlyList<AlertButton> Buttons, Action<string>? CallBack = null) : IPending
{
    public enum Priority { Normal, High }

    public AlertContainer(Wording description) : this(description, [])
    {
    }

    public Wording Title { get; init; } = RVConstants.Alert;

    /// <summary>An alert of high priority takes the place of the one that is shown and of all that wait.</summary>
    public Priority priority { get; init; }

    /// <summary>The name under which analytics count the alert.</summary>
    public string AnalyticsId { get; init; } = Description.Text;

    /// <summary>Whether what it says still holds. When it doesn't any more, the alert goes by itself.</summary>
    public Func<bool>? IsStillValid { get; init; }

    /// <summary>The real seconds after which it goes by itself; none when it waits for the player.</summary>
    public double Seconds { get; init; } = double.PositiveInfinity;

    /// <summary>Puts something around the panel, such as who asks. It may also move the panel.</summary>
    public Action<IUIParent, Area>? Decorate { get; init; }

    /// <summary>Whether it has been answered, and all that came of the answer is over.</summary>
    public bool IsDone { get; internal set; }
}

/// <summary>An answer to an alert.</summary>
/// <param name="Id">What the alert's callback gets, and what the button's colour follows.</param>
/// <param name="Label">What the button says.</param>
/// <param name="Icon">A picture before it, such as the gem of a price.</param>
public sealed record AlertButton(string Id, Wording Label, string? Icon = null)
{
    public static implicit operator AlertButton(string id) => new(id, id);
}
