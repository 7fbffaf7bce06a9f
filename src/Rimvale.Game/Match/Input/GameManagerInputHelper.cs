using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Turns the local player's touches into throws.</summary>
public sealed class GameManagerInputHelper : Component
{
    public void Init(GameManager gameManager)
    {
    }

    public bool GetIsDragging() => false;

    public void CancelCurrentDrag()
    {
    }

    public void NoGesturesInProgress()
    {
    }
}
