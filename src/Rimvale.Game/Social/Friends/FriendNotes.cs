namespace Rimvale.Game;

/// <summary>What this machine remembers of gifts and matches with friends. Times are the server's, in seconds.</summary>
public sealed class FriendNotes(MainGameHandler game)
{
    const long Day = 86400;

    readonly LocalNotes<FriendRecords> _notes = new(game, "Friends");

    List<FBGiftAccept> GiftsReceived => _notes.Known.inGameFBGiftSessionList.fbGiftAcceptInfoList;

    List<FBGiftRequest> GiftsAskedFor => _notes.Known.inGameFBGiftSessionList.fbGiftRequestInfoList;

    List<FriendMatchResult> FriendMatches => _notes.Known.friendsMatchesResultList;

    /// <summary>When the player asked the friend for a gift, if they did.</summary>
    public FBGiftRequest? CheckFBGiftRequest(string id) => GiftsAskedFor.Find(request => request.userRequestID == id && id != "");

    /// <summary>Records that the player asks the friend for a gift.</summary>
    public void UpdateFbRequestAndSave(string userRequestID)
    {
        if (CheckFBGiftRequest(userRequestID) is null) GiftsAskedFor.Add(new() { userRequestID = userRequestID, time = Now });
        _notes.Save();
    }

    /// <summary>Records a gift from a friend.</summary>
    public void AddAndSaveToSession(string fromId)
    {
        GiftsReceived.Add(new() { fromId = fromId, time = Now, count = 1 });
        _notes.Save();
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
        _notes.Save();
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
            _notes.Save();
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
        _notes.Save();
    }

    /// <summary>Forgets the friend's gift.</summary>
    public void RemoveFbAcceptAndSave(string id)
    {
        if (FindGift(id) is { } gift) GiftsReceived.Remove(gift);
        _notes.Save();
    }

    /// <summary>Records how a match against a friend ended.</summary>
    public void AddFriendMatchResult(FriendMatchResult result)
    {
        FriendMatches.Add(result);
        _notes.Save();
    }

    /// <summary>How the matches against a friend ended.</summary>
    public List<FriendMatchResult> GetPreviousMatchesInfo(string userId) => FriendMatches.FindAll(match => match.userId == userId);

    long Now => game.serverTimer.ServerTimeStamp;

    FBGiftAccept? FindGift(string id) => GiftsReceived.Find(gift => gift.fromId == id && id != "");
}

/// <summary>What <see cref="FriendNotes"/> keeps.</summary>
public sealed record FriendRecords
{
    public InGameFBGiftSessionList inGameFBGiftSessionList { get; set; } = new();
    public List<FriendMatchResult> friendsMatchesResultList { get; set; } = [];
}

/// <summary>The gifts between the player and their friends.</summary>
public sealed record InGameFBGiftSessionList
{
    public List<FBGiftAccept> fbGiftAcceptInfoList { get; set; } = [];
    public List<FBGiftRequest> fbGiftRequestInfoList { get; set; } = [];
}

public sealed record FBGiftAccept
{
    public string fromId { get; set; } = "";
    public long time { get; set; }
    public int count { get; set; }
    public bool isAccepted { get; set; }
}

public sealed record FBGiftRequest
{
    public string userRequestID { get; set; } = "";
    public long time { get; set; }
}

public sealed record FriendMatchResult
{
    public string userId { get; set; } = "";
    public string matchResult { get; set; } = "";
}
