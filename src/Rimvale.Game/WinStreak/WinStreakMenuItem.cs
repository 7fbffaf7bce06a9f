using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The tile for the win streak on the home page, with a flame for each win, and the next prize. If the player can claim a prize, the tile
/// shows it on a balloon instead. After a defeat, it shows the wins that the player may lose, beside a parachute.
/// </summary>
/// <param name="open">Opens the panel for the win streak.</param>
public sealed class WinStreakMenuItem(MainGameHandler game, Action open) : Component, IUIParent
{
    public const float Width = 336;
    public const float Height = 176;

    /// <summary>The width of the texts beside the balloon.</summary>
    const float BesideBalloon = 190;

    Area? _content;
    string _shown = "";
    long _second = -1;

    WinStreakManager Streak => game.winStreak;

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(OnClick);
        Listen(Streak.OnChanged, Show);
        Show();
    }

    protected override void OnFrame()
    {
        // Refresh every second, because the streak's period may have ended.
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second) return;
        _second = now;
        Show();
    }

    void OnClick()
    {
        if (Streak.IsOver) this.Tooltip("tip_winstreak");
        else open();
    }

    void Show()
    {
        var look = $"{Streak.Wins} {Streak.WinsInDanger} {Streak.Prize is null} {Streak.IsOver} {Streak.Progress.PeriodEnd}";
        if (look == _shown) return;
        _shown = look;
        _content?.Object.Destroy();
        _content = this.Part("Content").Filling();
        _content.Picture("kit/shadow").Filling(0, 10, 0, -10);
        if (Streak.Prize is { } prize) DrawPrize(_content, prize);
        else if (Streak.WinsInDanger > 0) DrawDanger(_content);
        else DrawWay(_content);
    }

    void DrawPrize(Area on, WinStreaksList prize)
    {
        on.Picture("kit/tile-leaf").Filling();
        Rays.Build(on, 0, 0.8f, 0.9f);
        DrawBalloon(on, prize.Reward, isLost: false);
        Write(on, new("streak_wins", Parameter: Streak.Wins), 36, BesideBalloon, 38);
        Write(on, "streak_claim", 44, BesideBalloon, -26);
        Sparkles.Build(on, (28, 54, 0.6f), (150, 26, 0.8f));
    }

    void DrawDanger(Area on)
    {
        on.Picture("kit/tile-berry").Filling();
        DrawBalloon(on, Streak.Progress.FindStep(Streak.Steps) is { HasReward: true } step ? step.Reward : "", isLost: true);
        Write(on, new("streak_wins", Parameter: Streak.WinsInDanger), 44, BesideBalloon, 34);
        Write(on, "streak_in_danger", 36, BesideBalloon, -26);
    }

    void DrawBalloon(Area on, string prize, bool isLost)
    {
        var balloon = on.Part("Balloon").At(96, 98);
        balloon.Object.Scale = new(0.3f);
        StreakBalloon.Build(balloon, game, prize, isLost).SubtreeIgnoresTouches = true;
    }

    void DrawWay(Area on)
    {
        const float Room = 304;
        on.Picture("kit/tile-dusk").Filling();
        Write(on, "streak", 36, 290, 46);
        if (Streak.IsOver)
        {
            TimeLeft.Build(on, game, Streak.Progress.PeriodEnd, "", TextStyles.Button with { UpperCase = false }).At(0, -22);
            return;
        }
        var (steps, next) = (Streak.Steps, Streak.NextPrize);
        var step = Room / (steps.Count + 1);
        var x = -Room / 2;
        for (var i = 0; i < steps.Count; i++)
        {
            var width = i == next ? 2 * step : step;
            if (i == next)
            {
                QuestRewardItem.Build(on, game, steps[i].Reward, 82).At(x + width / 2, -26).SubtreeIgnoresTouches = true;
            }
            else
            {
                var flame = on.Picture(i < Streak.Wins ? "icons/flame" : "icons/flame-off")
                    .At(x + width / 2, i < Streak.Wins ? -26 : -31).Object;
                flame.Scale = new(i < Streak.Wins ? 0.58f : 0.48f);
            }
            x += width;
        }
    }

    static void Write(Area on, Wording words, float size, float width, float y) =>
        on.Words(words, TextStyles.Button with { Size = size }).Sized(width, 60).At(width / 2 - 145, y).Align = Align.Start;
}
