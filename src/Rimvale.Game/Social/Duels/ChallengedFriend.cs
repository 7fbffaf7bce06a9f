namespace Rimvale.Game;

/// <summary>Whom the player is about to challenge, for the choice of the court.</summary>
public sealed record ChallengedFriend(string Id, string Name, PlayVsFriendsController Challenges)
{
    /// <summary>How many courts the friend has reached. Both play only where both may.</summary>
    public int Courts => Challenges.friendsManager.GetUnlockedCourtCount(Id);
}
