namespace Rimvale.Game;

/// <summary>What this machine remembers of gifts and matches with friends. Times are the server's, in seconds.</summary>
partial class GameSessionManager
{
    const long Day = 86400;

    List<FBGiftAccept> GiftsReceived => userLocalDB.gameLocalData.inGameFBGiftSessionList.fbGiftAcceptInfoList;

    List<FBGiftRequest> GiftsAskedFor => userLocalDB.gameLocalData.inGameFBGiftSessionList.fbGiftRequestInfoList;

    List<FriendMatchResult> FriendMatches => userLocalDB.gameLocalData.friendsMatchesResultList;

    /// <summary>When the player asked the friend for a gift, if they did.</summary>
    public FBGiftRequest? CheckFBGiftRequest(string id) => GiftsAskedFor.Find(request => request.userRequestID == id && id != "");

    /// <summary>Records that the player asks the friend for a gift.</summary>
    public void UpdateFbRequestAndSave(string userRequestID)
    {
        if (CheckFBGiftRequest(userRequestID) is null) GiftsAskedFor.Add(new() { userRequestID = userRequestID, time = Now });
        SaveUserLocalDB();
    }

    /// <summary>Records a gift from a friend.</summary>
    public void AddAndSaveToSession(string fromId)
    {
        GiftsReceived.Add(new() { fromId = fromId, time = Now, count = 1 });
        SaveUserLocalDB();
    }

    /// <summary>Records that the friend's gift was accepted, or that the time to wait for the next one is over.</summary>
    public void UpdateFbAcceptAndSave(string id, bool isTimerCompleted)
    {
        if (FindGift(id) is { } gift)
        {
            gift.isAccepted = !isTimerCompleted;
            gift.time = 0;
            if (isTimerCompleted) gift.count = 0;
        }
        SaveUserLocalDB();
    }

    /// <summary>The gift from a friend. One that was accepted counts as a new one from now on.</summary>
    public FBGiftAccept? CheckFBGiftAccept(string id)
    {
        var gift = FindGift(id);
        if (gift is { isAccepted: true })
        {
            gift.isAccepted = false;
            gift.count++;
            gift.time = Now;
            SaveUserLocalDB();
        }
        return gift;
    }

    /// <summary>Whether the friend sent a gift within the last day.</summary>
    public bool DidUserSentGift(string userId) =>
        GiftsReceived.Exists(gift => gift.fromId == userId && userId != "" && gift.time > Now - Day);

    /// <summary>Forgets that the player asked the friend.</summary>
    public void RemoveFbRequestAndSave(string id)
    {
        if (CheckFBGiftRequest(id) is { } request) GiftsAskedFor.Remove(request);
        SaveUserLocalDB();
    }

    /// <summary>Forgets the friend's gift.</summary>
    public void RemoveFbAcceptAndSave(string id)
    {
        if (FindGift(id) is { } gift) GiftsReceived.Remove(gift);
        SaveUserLocalDB();
    }

    /// <summary>Records how a match against a friend ended.</summary>
    public void AddFriendMatchResult(FriendMatchResult result)
    {
        FriendMatches.Add(result);
        SaveUserLocalDB();
    }

    /// <summary>How the matches against a friend ended.</summary>
    public List<FriendMatchResult> GetPreviousMatchesInfo(string userId) => FriendMatches.FindAll(match => match.userId == userId);

    long Now => game.serverTimer.ServerTimeStamp;

    FBGiftAccept? FindGift(string id) => GiftsReceived.Find(gift => gift.fromId == id && id != "");
}
