namespace Rimvale.Game;

/// <summary>The social network that a player's account can be linked to. There is none yet.</summary>
public abstract class FBManager
{
    /// <summary>Gets a player's picture anew.</summary>
    /// <param name="callback">Hears the picture, or that there is none.</param>
    /// <param name="IsSkipLoggedIn">Whether it is fetched for somebody who isn't logged in, too.</param>
    public abstract void RemoveAndUpdateNewProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn);
}
