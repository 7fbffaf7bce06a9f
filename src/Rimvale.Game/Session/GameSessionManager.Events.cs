namespace Rimvale.Game;

/// <summary>The player's offers of the store, and how far they are in events.</summary>
partial class GameSessionManager
{
    public StoreOfferSessionItem? IsOfferAddedToList(string objectID) => PurchasedOffersList.Find(offer => offer.entityId == objectID);

    public bool IsOfferPurchased(string objectID) => IsOfferAddedToList(objectID) is { isOfferPurchased: true };

    /// <summary>Records that an offer was shown or bought. What was bought stays bought, and a running offer keeps its end.</summary>
    public void UpdatePurchaseOfferWithOfferID(string objectID, bool isPurchased, long offerExpireTime = 0)
    {
        if (IsOfferAddedToList(objectID) is { } offer) offer.isOfferPurchased |= isPurchased;
        else PurchasedOffersList.Add(new() { entityId = objectID, isOfferPurchased = isPurchased, offerExpireTime = offerExpireTime });
    }

    public PVPEventRewardClaimed? GetPVPRewardData(int key) => UserProfile.PVPEventRewardClaimed.Find(reward => reward.RewardIndex == key);

    public void UpdatePVPEventRewardsClaimed(int key, bool value)
    {
        if (GetPVPRewardData(key) is { } reward) reward.claimed = value;
        else UserProfile.PVPEventRewardClaimed.Add(new() { RewardIndex = key, claimed = value });
    }

    /// <summary>The player's record of one run of a challenge. The first time, it begins with the challenge's free tickets.</summary>
    public ChallengeSessionInfo GetChallengeSessionInfo(int challengeId, string uniqueID)
    {
        if (UserProfile.challenges.Find(challenge => challenge.unique_id == uniqueID) is { } known) return known;
        var begun = new ChallengeSessionInfo
        {
            challenge_id = challengeId,
            unique_id = uniqueID,
            free_tickets = Configuration.challengeMainConfigDetails.Find(challenge => challenge.objectId == challengeId)?.freetickets ?? 0,
        };
        UserProfile.challenges.Add(begun);
        return begun;
    }
}
