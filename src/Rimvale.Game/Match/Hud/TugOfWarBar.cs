using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Shows the lead as a rope, and ends the match when one side has pulled it over.</summary>
public sealed class TugOfWarBar : Component
{
    public void Init(GamePlayTutorialDriver? tutorialDriver, GameManager gameManager)
    {
    }

    public int GetCurrentScore() => 0;

    public int GetCurrentRedScore() => 0;
}
