namespace Rimvale.Game;

/// <summary>The tile that shows the win streak after a won match, with a flame for each win, and the next prize.</summary>
/// <param name="open">Opens the panel for the win streak.</param>
public sealed class MatchStreakTile(MainGameHandler game, Action open) : Component, IUIParent
{
    public const float Width = 512;
    public const float Height = 176;

    const float Left = -231;

    /// <summary>The maximum distance from one flame to the next.</summary>
    const float Step = 70;

    /// <summary>The width of the space for all flames if there is a prize beside them.</summary>
    const float RoomBeforePrize = 310;

    /// <summary>The width of the space for all flames if there is no prize.</summary>
    const float Room = 462;

    const float FlameScale = 0.62f;
    const float NewFlameScale = 0.74f;

    SceneObject? _newFlame;

    /// <summary>Animates the flame of the last win, so that it lights up.</summary>
    public void Light(float delay)
    {
        if (_newFlame is null) return;
        var scale = _newFlame.Scale;
        _newFlame.Scale = Vector2.Zero;
        _newFlame.TweenScale(scale, 0.35f).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(open);
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        this.Picture("kit/tile-dusk").Filling();
        var (wins, steps, next) = (game.winStreak.Wins, game.winStreak.Steps, game.winStreak.NextPrize);
        // If a defeat doesn't end the streak, the wins needn't be in a row.
        var count = game.winStreak.Status == WINSTREAK_STATUS.NO_REVIVE ? "streak_wins" : "results_streak";
        var title = this.Words(wins == 1 ? "streak" : new Wording(count, Parameter: wins), TextStyles.Button with { Size = 34 });
        title.Sized(next < 0 ? Room : RoomBeforePrize, 50).At(Left + (next < 0 ? Room : RoomBeforePrize) / 2, 48).Align = Align.Start;

        var flames = next < 0 ? steps.Count : next;
        var step = MathF.Min(Step, (next < 0 ? Room : RoomBeforePrize) / flames);
        var size = MathF.Min(1, step / 60);
        for (var i = 0; i < flames; i++)
        {
            var x = Left + step * (i + 0.5f);
            var flame = this.Picture(i < wins ? "icons/flame" : "icons/flame-off").At(x, -10).Object;
            flame.Scale = new(size * (i == wins - 1 ? NewFlameScale : FlameScale));
            if (i == wins - 1) _newFlame = flame;
            AddStep(x, i < wins, size);
        }
        if (next < 0) return;
        AddStep(158, isDone: false, 1);
        QuestRewardItem.Build(this, game, steps[next].Reward, 144).At(158, 14).SubtreeIgnoresTouches = true;
    }

    void AddStep(float x, bool isDone, float size) =>
        this.Picture(isDone ? "home/streak-step-done" : "home/streak-step").At(x, -58).Object.Scale = new(size * 1.08f);
}
