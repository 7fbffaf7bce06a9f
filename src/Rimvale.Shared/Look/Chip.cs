namespace Rimvale.Shared;

/// <summary>A dark plate with an icon and a number, such as the player's coins.</summary>
public sealed class Chip : Component, IPlace
{
    public required Label Label { get; init; }

    public string Text
    {
        get => Label.Text;
        set => Label.Text = value;
    }
}
