namespace Rimvale.Match;

/// <summary>
/// A progress bar that shows a part of its picture: up to the progress, from the progress to the end, or between two positions.
/// </summary>
public sealed class RectangleProgressBar : Component
{
    Mesh _mesh = null!;

    public required Picture progressSprite { get; init; }

    /// <summary>Whether the bar grows from its left end. Otherwise, it reaches from the progress to its right end.</summary>
    public bool fromLeft { get; init; } = true;

    public float progressAmount { get; private set; } = 0.75f;

    float Width => progressSprite.Size.X * DesignSheet.UnitsPerPoint;

    public void UpdateProgressAmount(float progress)
    {
        progressAmount = progress;
        if (fromLeft) Show(0, progress);
        else Show(progress, 1);
    }

    public void UpdateInterval(float aMinAmount, float aMaxAmount) =>
        Show(Math.Min(aMinAmount, aMaxAmount), Math.Max(aMinAmount, aMaxAmount));

    /// <summary>Returns the x position where the progress ends, and the angle of the marker there.</summary>
    public float GetDelimiterX(out float angle)
    {
        angle = progressAmount <= 0.01f ? 5 : progressAmount >= 0.99f ? -5 : 0;
        return Math.Clamp(progressAmount, 0.01f, 0.99f) * Width - Width / 2;
    }

    protected override void OnCreated()
    {
        _mesh = Object.Add(Mesh.Quad(default, default, default, default, Color.White));
        _mesh.Picture = progressSprite;
        UpdateProgressAmount(progressAmount);
    }

    void Show(float from, float to)
    {
        (from, to) = (Math.Clamp(from, 0, 1), Math.Clamp(to, 0, 1));
        var (left, right) = (from * Width - Width / 2, to * Width - Width / 2);
        var half = progressSprite.Size.Y * DesignSheet.UnitsPerPoint / 2;
        _mesh.Corners[0] = new(new(left, -half), new(from, 0), Color.White);
        _mesh.Corners[1] = new(new(left, half), new(from, 1), Color.White);
        _mesh.Corners[2] = new(new(right, half), new(to, 1), Color.White);
        _mesh.Corners[3] = new(new(right, -half), new(to, 0), Color.White);
    }
}
