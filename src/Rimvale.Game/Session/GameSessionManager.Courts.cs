namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>The highest court that the player has reached.</summary>
    public WagerGateWayInfo? MaxUnlockedCourt { get; private set; }

    /// <summary>Finds the highest court, and opens the next one when there are trophies enough.</summary>
    public void SetMaxUnlockedCourt()
    {
        var courts = Configuration.itemListInfo;
        if (courts.Count == 0) return;
        MaxUnlockedCourt = courts[Math.Clamp(Rooms.Count - 1, 0, courts.Count - 1)];
        if (WagerGateWayInfo.FindOpening(courts, Rooms, HudInfo.trophies) is not { } next) return;
        MaxUnlockedCourt = next;
        UpdateStageInfo(next.ID);
        game.metaAnalyticsManager.TriggerCourtUnlockEvent(next.NameForAnalytics);
        ReportCourt(next.ID);
    }

    /// <summary>Starts the player's record of a court.</summary>
    public void UpdateStageInfo(string roomId)
    {
        if (!IsRoomUnlockedFromServer(roomId)) Rooms.Add(new() { room_id = roomId });
    }

    public bool IsRoomUnlockedFromServer(string id) => FindRoom(id) is not null;

    /// <summary>A court that the player has reached.</summary>
    public WagerGateWayInfo? GetStage(string id) => IsRoomUnlockedFromServer(id) ? GetWagerGateWayInfo(id) : null;

    /// <summary>A court, reached or not.</summary>
    public WagerGateWayInfo? GetWagerGateWayInfo(string roomCode) => Configuration.itemListInfo.Find(room => room.ID == roomCode);

    /// <summary>On how many courts trophies were won or lost.</summary>
    public int GetUnlockedRooms() => Rooms.Count(static room => room.trophies_won > 0 || room.trophies_lost > 0);

    public long GetLevelEarnedTrophies(string id) => FindRoom(id)?.EarnedTrophies ?? 0;

    /// <summary>Whether the player has seen the court open.</summary>
    public bool isStageUnlock(string id) => userLocalDB.gameLocalData.roomUnlockInfoList.Exists(room => room.roomID == id);

    /// <summary>Records that the player has seen the court open.</summary>
    public void UpdateStageInfoInLocalFile(string id)
    {
        var seen = userLocalDB.gameLocalData.roomUnlockInfoList;
        if (!isStageUnlock(id))
        {
            seen.Add(new() { roomID = id });
            // Nobody reports the first court otherwise: it is open from the start.
            if (seen.Count == 1) ReportCourt(id);
        }
        SaveUserLocalDB();
        offersRefresh.Tell?.Invoke();
    }

    public void RemoveRoomInfoFromLocal(string roomId) =>
        userLocalDB.gameLocalData.roomUnlockInfoList.RemoveAll(room => room.roomID == roomId);

    /// <summary>The courts that the player has reached and has the trophies for, joined by ",".</summary>
    public string GetUnlockedRoomIds() => Join(Configuration.itemListInfo.Where(room =>
        room.Cost[0].UnlockTrophies <= HudInfo.trophies && IsRoomUnlockedFromServer(room.ID)));

    /// <summary>The courts up to one, joined by ",".</summary>
    public string GetUnlockedRoomIdsWithCourtID(string courtID) =>
        GetWagerGateWayInfo(courtID) is { } last ? Join(Configuration.itemListInfo.Where(room => room.roomIndex <= last.roomIndex)) : "";

    static string Join(IEnumerable<WagerGateWayInfo> rooms) => string.Join(',', rooms.Select(static room => room.ID));

    /// <summary>The player's record of a court that they have reached.</summary>
    public StageSessionInfo? FindRoom(string id) => Rooms.Find(room => room.room_id == id);

    void ReportCourt(string id) =>
        game.questTaskHandler?.UpdateQuest(
            QuestEventType.UNLOCK_COURT, QuestEventConditionType.NONE, 1, Codes.Qualify(VDConstants.RIMVALESEASON_CATAGORY, id));
}
