using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The large announcements: a tie, and who won.</summary>
public sealed class AnimationManager : Component
{
    public void PlayTieBreakerStartAnimation(Action then) => then();

    public void PlayYouWinAnimation()
    {
    }

    public void PlayYouLoseAnimation()
    {
    }
}
