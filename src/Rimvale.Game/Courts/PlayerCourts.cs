namespace Rimvale.Game;

/// <summary>The courts that the player has reached, and which of them the game has shown as unlocked.</summary>
public sealed class PlayerCourts
{
    readonly MainGameHandler _game;
    readonly LocalNotes<CourtNotes> _notes;

    public PlayerCourts(MainGameHandler game)
    {
        (_game, _notes) = (game, new(game, "Courts"));
        game.SessionParts.Register<RoomsInfo>(info =>
        {
            foreach (var room in info.rooms) room.room_id = SessionReader.AddPrefix(room.room_id);
            Reached = info.rooms;
        });
    }

    /// <summary>Raised when a court is shown as unlocked for the first time. The store may have an offer for the court.</summary>
    public Signal<Action> OnOpened { get; } = new();

    public List<StageSessionInfo> Reached { get; set; } = [];

    public WagerGateWayInfo? Highest { get; private set; }

    /// <summary>
    /// The highest court, if the game hasn't shown it as unlocked yet. Null after a new installation, until any court has been shown as
    /// unlocked on this machine.
    /// </summary>
    public WagerGateWayInfo? NewCourt => Highest is { Index: > 0 } court && HasSeenAny && !IsSeen(court.ID) ? court : null;

    /// <summary>The court that the home page shows. While there is a <see cref="NewCourt"/>, this is the court before it.</summary>
    public WagerGateWayInfo? Shown => NewCourt is { } court ? _game.rgVDDataHolder.itemListInfo[court.Index - 1] : Highest;

    /// <summary>Whether any court has been shown as unlocked on this machine.</summary>
    public bool HasSeenAny => Seen.Count > 0;

    List<RoomUnlockInfo> Seen => _notes.Known.roomUnlockInfoList;

    /// <summary>Returns the player's record of a court, or null if they haven't reached it.</summary>
    public StageSessionInfo? Find(string id) => Reached.Find(room => room.room_id == id);

    /// <summary>Updates the highest court, and opens the next one if the player has enough trophies.</summary>
    public void OpenNext()
    {
        var courts = _game.rgVDDataHolder.itemListInfo;
        if (courts.Count == 0) return;
        Highest = courts[Math.Clamp(Reached.Count - 1, 0, courts.Count - 1)];
        if (WagerGateWayInfo.FindOpening(courts, Reached, _game.gameSessionManager.HudInfo.trophies) is not { } next) return;
        Highest = next;
        if (Find(next.ID) is null) Reached.Add(new() { room_id = next.ID });
        _game.metaAnalyticsManager.TriggerCourtUnlockEvent(next.NameForAnalytics);
        _game.questTaskHandler.UpdateQuest(
            QuestEventType.UNLOCK_COURT, QuestEventConditionType.NONE, 1, Codes.Qualify(VDConstants.RIMVALESEASON_CATAGORY, next.ID));
    }

    public bool IsSeen(string id) => Seen.Exists(room => room.roomID == id);

    /// <summary>Saves that a court has been shown as unlocked.</summary>
    public void MarkSeen(string id)
    {
        if (IsSeen(id)) return;
        Seen.Add(new() { roomID = id });
        _notes.Save();
        _game.runTimeInfoHandler.recentOpenedBundleCourtID = id;
        OnOpened.Listeners?.Invoke();
    }
}

/// <summary>The data that <see cref="PlayerCourts"/> saves on this machine.</summary>
public sealed record CourtNotes
{
    public List<RoomUnlockInfo> roomUnlockInfoList { get; set; } = [];
}

public sealed record RoomUnlockInfo
{
    public string roomID { get; set; } = "";
}
