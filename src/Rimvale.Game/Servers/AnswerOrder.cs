namespace Rimvale.Game;

/// <summary>
/// The order of requests whose responses may arrive in a different order. The response to an older request may be out of date.
/// </summary>
sealed class AnswerOrder
{
    int _asked;
    int _heard;

    /// <returns>
    /// The number of a new request. A change that the player makes takes a number too, so that older responses can't undo it.
    /// </returns>
    public int NextNumber() => ++_asked;

    /// <summary>Returns whether there is no newer request. Otherwise, the response to the newer one will replace this one's.</summary>
    public bool IsNewest(int question) => question == _asked;

    /// <summary>
    /// Returns whether the response to a request is still valid. If so, responses to older requests are rejected from now on.
    /// </summary>
    public bool TryAccept(int question)
    {
        if (question < _heard) return false;
        _heard = question;
        return true;
    }
}
