namespace Rimvale.Game;

/// <summary>
/// The stage on which the results of a match appear one after the other, in real time. A tap skips the animations. Positions are in points
/// of the design sheet.
/// </summary>
public sealed class ResultsStage : Component, IUIParent
{
    /// <summary>The pause after each prize, in real seconds.</summary>
    public const float BetweenPrizes = 0.3f;

    const float CountStep = 0.1f;
    const int CountSteps = 10;

    public static readonly TextStyle Prize = TextStyles.Heading with { Size = 64, Fill = Palette.Gold };
    public static readonly TextStyle Line = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };

    readonly List<Tween> _motions = [];
    bool _isHurried;

    /// <summary>The animation that counts up the coins. It ends when the full amount is shown.</summary>
    public Routine Counting { get; private set; } = null!;

    public static string Write(long coins) => Utilities.GetCoinsAndCashWithUSFormat(coins);

    public void Hurry()
    {
        if (_isHurried) return;
        _isHurried = true;
        foreach (var motion in _motions) motion.Finish();
    }

    /// <summary>Plays an animation in real time, or skips to its end if the player has tapped.</summary>
    public Tween Move(Tween motion)
    {
        motion.InRealTime();
        if (_isHurried) motion.Finish();
        else _motions.Add(motion);
        return motion;
    }

    /// <summary>Shows a component by scaling it up from nothing.</summary>
    public T Pop<T>(T it, float delay = 0, float scale = 1) where T : Component
    {
        it.Object.Scale = Vector2.Zero;
        Move(it.Object.TweenScale(scale, 0.35f).Ease(Easing.OutBack).Delay(delay));
        return it;
    }

    public Wait Pause(float seconds)
    {
        var until = Clock.RealNow + seconds;
        return Wait.Until(() => _isHurried || Clock.RealNow >= until);
    }

    public void AddShadow(float x, float y, float width) => this.Picture("match/ball-shadow", width, 36).OnSheet(x, y);

    /// <summary>Places the amount of a prize and a line of text below the prize's shadow.</summary>
    public void Caption(float x, Label amount, Label line)
    {
        amount.Sized(392, 80).OnSheet(x, 780);
        line.Sized(392, 40).OnSheet(x, 828);
    }

    /// <summary>Counts a label up from 0 to a number of coins.</summary>
    public void Count(Label coins, long sum)
    {
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_WINNER_COINS_RIGHT_TO_LEFT);
        Counting = Run(Steps());

        IEnumerator<Wait> Steps()
        {
            // The division rounds down, but the last step shows the exact sum.
            for (var step = 1; step <= CountSteps; step++)
            {
                yield return Pause(CountStep);
                coins.Text = $"+{Write(sum * step / CountSteps)}";
            }
            coins.Object.PunchScale(new(0.2f), 0.3f, swings: 1).InRealTime();
        }
    }

    /// <summary>Lets some coins fly from one place to another.</summary>
    public void SendCoins(Vector2 from, Vector2 to)
    {
        for (var i = 0; i < 6; i++)
        {
            var coin = this.Picture("icons/coin", 64, 64).OnSheet(from.X, from.Y).Object;
            coin.Scale = Vector2.Zero;
            Move(coin.TweenScale(1, 0.15f).Delay(0.12f * i));
            Move(coin.TweenPosition(DesignSheet.OnScreen(to.X, to.Y), 0.5f).Ease(Easing.InOutQuad).Delay(0.12f * i)).Then(coin.Destroy);
        }
    }
}
