namespace Rimvale.Shared;

/// <summary>The text of a label in the player's language. The label is updated when newer texts are installed.</summary>
public sealed class TextLocalizer : Component
{
    public required Label Label { get; init; }

    public required Wording Wording
    {
        get;
        set
        {
            field = value;
            if (IsOnObject) Refresh();
        }
    }

    protected override void OnCreated()
    {
        Listen(LocalizationManager.Of(Host).Changed, Refresh);
        Refresh();
    }

    void Refresh() => Label.Text = Wording.In(LocalizationManager.Of(Host));
}
