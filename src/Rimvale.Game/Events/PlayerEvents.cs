namespace Rimvale.Game;

/// <summary>How far the player is in events.</summary>
public sealed class PlayerEvents(MainGameHandler game)
{
    readonly KnownPart<EventsInfo> _events = game.sessionParts.Take(new EventsInfo([]));

    public List<ActiveEventInfo> Active => _events.Known.events;

    UserProfile Profile => game.gameSessionManager.UserProfile;

    public PVPEventRewardClaimed? FindReward(int key) => Profile.PVPEventRewardClaimed.Find(reward => reward.RewardIndex == key);

    public void NoteReward(int key, bool isClaimed)
    {
        if (FindReward(key) is { } reward) reward.claimed = isClaimed;
        else Profile.PVPEventRewardClaimed.Add(new() { RewardIndex = key, claimed = isClaimed });
    }

    /// <summary>The player's record of one run of a challenge. The first time, it begins with the challenge's free tickets.</summary>
    public ChallengeSessionInfo GetChallenge(int challengeId, string uniqueID)
    {
        if (Profile.challenges.Find(challenge => challenge.unique_id == uniqueID) is { } known) return known;
        var begun = new ChallengeSessionInfo
        {
            challenge_id = challengeId,
            unique_id = uniqueID,
            free_tickets = game.rgVDDataHolder.challengeMainConfigDetails.Find(challenge => challenge.objectId == challengeId)?.freetickets ?? 0,
        };
        Profile.challenges.Add(begun);
        return begun;
    }
}
