using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The score of one side.</summary>
public sealed class ScoreDisplay : Component
{
    public void ImmediateSetScore(int score)
    {
    }
}
