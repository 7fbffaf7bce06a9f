/*
 * Gives the match access to the parts of its display, one of each kind per side besides the shared
 * clock and tug of war bar. Its update and display methods have empty bodies, so calling them
 * changes neither these parts nor activeCards.
 */
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>What the player reads during a match.</summary>
public sealed class HUDManager : Component
{
    /// <summary>
    /// Other classes can read these parts but not replace them, and must allow for null in each.
    /// </summary>
    public CardHolder? leftCardHolder { get; private set; }
    public CardHolder? rightCardHolder { get; private set; }
    public CardPile? localCardPile { get; private set; }
    public CardPile? enemyCardPile { get; private set; }
    public ScoreDisplay? leftScoreDisplay { get; private set; }
    public ScoreDisplay? rightScoreDisplay { get; private set; }
    public ScoreBoardTimer? scoreBoardTimer { get; private set; }
    public TugOfWarBar? tugOfWarBar { get; private set; }

    /// <summary>The cards of both sides that work now.</summary>
    public List<Card> activeCards { get; } = [];

    /// <summary>
    /// Nothing depends on this for activeCards, whose list exists as soon as the component does.
    /// </summary>
    public void Init(GameManager gameManager)
    {
    }

    public void UpdateWithDelta(float gameSeconds, GameStateManager gsm)
    {
    }

    public void UpdateTimeLeft(int matchSeconds)
    {
    }

    public void DisableTimerUpdates()
    {
    }

    public void DisplayPointArea(int zone)
    {
    }

    public void UpdateScoreBackgrounds(bool localDrains, bool enemyDrains)
    {
    }

    public void HideLocalCardDeckImages()
    {
    }

    public void ApplyEndOfScoreAnimations(int localDelta, int enemyDelta, int differential, bool animate)
    {
    }
}
