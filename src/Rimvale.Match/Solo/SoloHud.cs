namespace Rimvale.Match;

/// <summary>What is seen of a match that one plays alone, in place of both scores, names and hands. Its times are match seconds.</summary>
public abstract class SoloHud : Component
{
    const float LeaveSeconds = 0.35f;

    // Where both edges are out of sight.
    static readonly Vector2 Above = new(0, 3);
    static readonly Vector2 Below = new(0, -4);

    protected GameManager Match { get; private set; } = null!;

    protected GameStartParameters Order => Match.gameStartParameters;

    /// <summary>Holds all that hangs from the upper edge.</summary>
    protected SceneObject Upper { get; private set; } = null!;

    /// <summary>Holds all that stands on the lower edge.</summary>
    protected SceneObject Lower { get; private set; } = null!;

    /// <summary>The time of the whole match, if it has one.</summary>
    public ScoreBoardTimer? MatchClock { get; private set; }

    /// <summary>Where points fly to, in the world.</summary>
    public virtual Vector2 ScoreTarget => default;

    /// <summary>Where the cards lie that work, the first one at 0.</summary>
    public static Vector2 PlaceOfCard(int place) => DesignSheet.At(1844 - 116 * place, 98);

    public void Begin(GameManager match, SpecialEventGameDriver driver)
    {
        Match = match;
        // Nobody is there who could be meant.
        match.hudManager.notifications.Object.IsOn = false;
        (Upper, Lower) = (Object.Add("Upper"), Object.Add("Lower"));
        Build(driver);
    }

    /// <summary>Comes in with everything.</summary>
    /// <returns>The seconds until the first ball may come.</returns>
    public abstract float Arrive();

    /// <summary>A ball is on its way to its spot.</summary>
    /// <param name="number">How many came before it.</param>
    public virtual void ExpectBall(int number, Vector2 spot) { }

    /// <summary>Shows the seconds left for the ball that waits, or nothing below 0.</summary>
    public virtual void ShowBallTime(float left, float all) { }

    /// <param name="points">What the basket counts by itself.</param>
    /// <param name="gain">What the hits before it add.</param>
    /// <param name="counted">What it counts in the end.</param>
    /// <param name="seen">To be called when the player has seen it.</param>
    public abstract void ShowHit(SpecialEventGameDriver driver, int points, StreakPointModifier gain, int counted, Action seen);

    public abstract void ShowMiss(SpecialEventGameDriver driver);

    /// <summary>Points have arrived at the <see cref="ScoreTarget"/>.</summary>
    public virtual void Count(int points) { }

    /// <summary>The match is over: everything leaves, and what was made is told.</summary>
    public virtual void Leave(Action goOn)
    {
        Upper.TweenPosition(Above, FromMatchSeconds(LeaveSeconds)).Ease(Easing.InBack);
        Lower.TweenPosition(Below, FromMatchSeconds(LeaveSeconds)).Ease(Easing.InBack);
        After(FromMatchSeconds(LeaveSeconds), goOn);
    }

    protected abstract void Build(SpecialEventGameDriver driver);

    /// <summary>Lets what is at both edges come in.</summary>
    protected void ComeIn(float seconds)
    {
        (Upper.Position, Lower.Position) = (Above, Below);
        Upper.TweenPosition(Vector2.Zero, FromMatchSeconds(seconds)).Ease(Easing.OutBack);
        Lower.TweenPosition(Vector2.Zero, FromMatchSeconds(seconds)).Ease(Easing.OutBack);
    }

    /// <summary>Adds the match's clock, where all throws have one time together.</summary>
    /// <param name="x">Its middle on the design sheet.</param>
    protected void AddClock(float x)
    {
        var clock = Upper.Add("Clock");
        MatchClock = clock.Add<ScoreBoardTimer>();
        clock.Position += new Vector2(x - 960, 0) * DesignSheet.UnitsPerPoint;
    }
}
