namespace Rimvale.Game;

/// <summary>Leads a new player through their first lessons. There are none yet, and the server makes players who have had them.</summary>
public abstract class TutorialManager
{
    /// <summary>Begins a lesson with its first step. Some are matches, and open the scene for it.</summary>
    public abstract void ShowTutorial(TutorialType type);
}
