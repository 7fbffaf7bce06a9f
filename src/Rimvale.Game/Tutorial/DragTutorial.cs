using System.Numerics;
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>A hand that shows how to drag for a hit.</summary>
public abstract class DragTutorial : Component
{
    public bool isPlayingDragTutorial { get; protected set; }

    /// <summary>Whether the aim jumps onto the shown shot when the drag is near it.</summary>
    public bool snapIntoPositon { get; protected set; }

    public abstract void Init(GamePlayAudioManager audioManager);

    public abstract void StartDragTutorial(Vector2 from, Vector2 to, Vector2 idealScreenDrag, RGBall ball, TrajectoryHelper trajectory);

    public abstract void EndDragTutorial();

    public abstract void UserTouchStarted(Vector2 position);

    /// <summary>Whether the drag is near the shown one.</summary>
    public abstract bool UserTouchMovedToPos(Vector2 start, Vector2 position);

    public abstract void DragCompletedOrCancelled();

    public abstract void BallThrown();

    public abstract Vector2 GetIdealScreenDrag();
}
