namespace Rimvale.Game;

/// <summary>Numbers questions whose answers may overtake one another. What the answer to an older one tells may no longer be so.</summary>
sealed class AnswerOrder
{
    int _asked;
    int _heard;

    /// <returns>The new question's number. What the player does themselves is known at once, and has one too.</returns>
    public int NextNumber() => ++_asked;

    /// <summary>Whether an answer still counts. Then none to an older question does.</summary>
    public bool TryAccept(int question)
    {
        if (question < _heard) return false;
        _heard = question;
        return true;
    }
}
