using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// One player's plate on the results screen: face, score, name, trophies and ball. The local player's plate is on the right.
/// </summary>
public sealed class ContestantPlate(ResultsStage stage, MatchEnd.Contestant who, string? ballName, bool isOwn, bool hasWon)
    : Component, IUIParent
{
    const float FaceSize = 97;

    /// <summary>The maximum width of the row with trophies and ball, in points.</summary>
    const float StandingWidth = 440;

    /// <summary>
    /// How far the row with trophies and ball may reach from its centre towards the screen's edge, in points: as far as the face above it.
    /// </summary>
    const float MaxOutward = 159;

    public Portrait Face { get; private set; } = null!;

    /// <summary>Darkens the face and adds the offline icon, because this player has left.</summary>
    public void GoDark()
    {
        Face.Sprite.TweenColor(Color.FromHex("#6E6A93"), 0.4f).InRealTime();
        var dot = this.Picture("kit/presence-offline", 32, 32).OnSheet(FromEdge(148), 212).Object;
        dot.Scale = Vector2.Zero;
        dot.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(0.4f).InRealTime();
    }

    protected override void OnCreated()
    {
        Object.Position = new((isOwn ? 1 : -1) * (1200 + Host.View.Margin.X), 0);
        stage.Move(Object.TweenPosition(Vector2.Zero, 0.35f).Ease(Easing.OutCubic));
        this.Picture(isOwn ? "match/score-plate-own" : "match/score-plate-opponent").OnSheet(FromEdge(250), 176);
        this.Text($"{who.Score}", TextStyles.Heading with { Size = 60 }).Sized(150, 80).OnSheet(FromEdge(268), 176);
        this.Picture(isOwn ? "results/face-own" : "results/face-opponent").OnSheet(FromEdge(112), 176);
        Face = this.Portrait(who.Picture, FaceSize, hasFrame: false).OnSheet(FromEdge(112), 176);
        this.Text(who.Name, TextStyles.TextOnDark with { Weight = FontWeight.Bold }).Sized(360, 40).OnSheet(FromEdge(207), 269);
        AddStanding(this.Part("Standing", 360, 44).OnSheet(FromEdge(207), 309));
        if (!hasWon) return;
        var crown = this.Picture("icons/crown", 80, 80).OnSheet(FromEdge(78), 110);
        crown.Object.Rotation = isOwn ? -18 : 18;
        stage.Pop(crown, 0.4f);
    }

    float FromEdge(float x) => isOwn ? View.Size.X - x : x;

    void AddStanding(Area row)
    {
        var trophies = row.Text(who.Trophies.ToString("N0", CultureInfo.CurrentCulture), ResultsStage.Line);
        var ball = row.Text(ballName ?? "", ResultsStage.Line);
        var cup = trophies.Measure().X;
        var name = MathF.Min(ball.Measure().X, StandingWidth - (38 + 8 + cup + 26 + 36 + 8));
        var half = (38 + 8 + cup + 26 + 36 + 8 + name) / 2;
        var left = -half + (isOwn ? -1 : 1) * MathF.Max(0, half - MaxOutward);
        row.Picture("icons/trophy", 38, 38).At(left + 19, 0);
        trophies.Sized(cup + 2, 36).At(left + 46 + cup / 2, 0);
        left += 46 + cup + 26;
        BallPicture.Build(row.Part("Ball", 36, 36).At(left + 18, 0), who.Ball, 36);
        ball.Sized(name + 2, 36).At(left + 44 + name / 2, 0);
    }
}
