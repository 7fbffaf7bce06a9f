using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>Reads the player's session as the server sends it. Each part replaces what was known before.</summary>
sealed class SessionReader
{
    static readonly SessionFormat Format = SessionFormat.Default;

    readonly MainGameHandler _game;
    readonly Dictionary<string, Action<JsonElement>> _parts;

    public SessionReader(MainGameHandler game)
    {
        _game = game;
        var session = game.gameSessionManager;
        _parts = new()
        {
            ["getTutorialInfo"] = part => session.TutorialSessionData = part.Deserialize(Format.TutorialInfo)!,
            ["getBallsInfo"] = part => session.SessionBallsDetails = ReadList(part, "balls", Format.ListBallsSessionInfo, WithPrefix),
            ["getCardsInfo"] = part => session.SessionCardDetails = ReadList(part, "cards", Format.ListCardsSessionInfo, WithPrefix),
            ["getRewardBoxInfo"] = part => session.RewardBoxes.regular = ReadBoxes(part, "regularBoxes"),
            ["specialBoxesInfo"] = part => game.rewardBoxes.TakeFreeBoxes(ReadBoxes(part, "specialBoxes")),
            ["getRoomsInfo"] = part => session.Rooms = ReadList(part, "rooms", Format.ListStageSessionInfo, WithPrefix),
            ["getSpecialStats"] = ReadSpecialStats,
            ["getDailyRewards"] = part => game.runTimeInfoHandler.dailyRewardsInfo = part.Deserialize(Format.DailyRewardsModel)!,
            ["getUserProfile"] = ReadProfile,
            ["getOfferData"] = ReadOffers,
            ["getQuestsInfo"] = part => session.Quests = ReadList(part, "quest", Format.ListUserQuests),
            ["getDecksInfo"] = part => session.deckData = ReadList(part, "deck", Format.ListSessionDeckInfo),
            ["getEventsInfo"] = part => session.ActiveEventsList = ReadList(part, "events", Format.ListActiveEventInfo),
        };
    }

    /// <summary>Reads all parts of a session, and answers which of them are missing or can't be read.</summary>
    public List<string> ReadSession(JsonElement parts) =>
        [.. _parts.Keys.Where(name => !parts.TryGetProperty(name, out var part) || !ReadPart(name, part))];

    /// <summary>Reads one part. When it can't be read, what was known before stays.</summary>
    public bool ReadPart(string name, JsonElement part)
    {
        try
        {
            if (part.ValueKind != JsonValueKind.Object) throw new JsonException("It is no object.");
            _parts[name](part);
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"The session's part \"{name}\" can't be read: {error.Message}");
            return false;
        }
    }

    /// <summary>Reads what the server granted, which comes as JSON within a text; nothing when it granted nothing.</summary>
    public static MatchRewards? ReadRewards(string details)
    {
        try
        {
            return details is "" ? null : JsonSerializer.Deserialize(details, Format.MatchRewards);
        }
        catch (JsonException error)
        {
            Log.Error($"A reward can't be read, and is the player's only after the next start: {error.Message}");
            return null;
        }
    }

    /// <summary>Reads whom the player shall play against, which comes as JSON within a text.</summary>
    public static PVPMatchMakingInfo? ReadMatchMaking(string details)
    {
        try
        {
            return JsonSerializer.Deserialize(details, Format.PVPMatchMakingInfo);
        }
        catch (JsonException error)
        {
            Log.Warning($"The server's choice of an opponent can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>The server may send bare numbers, but everybody here knows a thing by the number behind an "o".</summary>
    public static string AddPrefix(string id) => id is "" || id.Contains('o') ? id : $"o{id}";

    static void WithPrefix(BallsSessionInfo ball) => ball.ball_id = AddPrefix(ball.ball_id);

    static void WithPrefix(CardsSessionInfo card) => card.card_id = AddPrefix(card.card_id);

    static void WithPrefix(StageSessionInfo room) => room.room_id = AddPrefix(room.room_id);

    static List<BoxesSessionInfo> ReadBoxes(JsonElement part, string name) =>
        ReadList(part, name, Format.ListBoxesSessionInfo, static box => box.entity_id = AddPrefix(box.entity_id));

    static List<T> ReadList<T>(JsonElement part, string name, JsonTypeInfo<List<T>> format, Action<T>? complete = null)
    {
        var list = part.GetProperty(name).Deserialize(format) ?? throw new JsonException($"\"{name}\" is no list.");
        if (complete is not null) list.ForEach(complete);
        return list;
    }

    void ReadProfile(JsonElement part)
    {
        var profile = part.Deserialize(Format.UserProfile)!;
        profile.scores.trophies = Math.Max(0, profile.scores.trophies);
        profile.stats.selected_ball_id = AddPrefix(profile.stats.selected_ball_id);
        _game.gameSessionManager.UserProfile = profile;
        var colors = _game.runTimeInfoHandler.profileColors;
        _game.runTimeInfoHandler.selectedProfileColor = colors[Math.Clamp(profile.profile_pic_colour, 0, colors.Count - 1)];
        SoundManager.Of(_game.Host).Switches = new(profile.music, profile.sounds, profile.haptic);
    }

    void ReadSpecialStats(JsonElement part)
    {
        var stats = part.Deserialize(Format.SpecialStats)!;
        if (stats.cycle_details != "")
            stats.cycleDetails = JsonSerializer.Deserialize(stats.cycle_details, Format.ListRewardCycleDetails) ?? [];
        _game.gameSessionManager.SpecialStats = stats;
        _game.runTimeInfoHandler.avilableRewardVideoAds = stats.available_video_ads;
        if (stats.leagueId != "") EnterLeague(stats.leagueId == "0" ? "1" : stats.leagueId);
    }

    /// <summary>The league that the player was last shown stays known until a screen has shown the new one.</summary>
    void EnterLeague(string league)
    {
        var session = _game.gameSessionManager;
        if (session.userLocalDB.gameLocalData.previousLeagueID == "")
        {
            session.userLocalDB.gameLocalData.previousLeagueID = league;
            session.SaveUserLocalDB();
        }
        _game.runTimeInfoHandler.currentLeagueId = league;
        _game.runTimeInfoHandler.previousLeagueId = session.userLocalDB.gameLocalData.previousLeagueID;
    }

    void ReadOffers(JsonElement part)
    {
        foreach (var offer in part.GetProperty("offer").EnumerateArray())
            _game.gameSessionManager.UpdatePurchaseOfferWithOfferID(offer.GetProperty("entity_id").GetString() ?? "", isPurchased: true);
    }
}

[JsonSourceGenerationOptions(Converters = [typeof(NullAsEmpty)])]
[JsonSerializable(typeof(MatchRewards))]
[JsonSerializable(typeof(PVPMatchMakingInfo))]
[JsonSerializable(typeof(TutorialInfo))]
[JsonSerializable(typeof(List<BallsSessionInfo>))]
[JsonSerializable(typeof(List<CardsSessionInfo>))]
[JsonSerializable(typeof(List<BoxesSessionInfo>))]
[JsonSerializable(typeof(List<StageSessionInfo>))]
[JsonSerializable(typeof(SpecialStats))]
[JsonSerializable(typeof(List<RewardCycleDetails>))]
[JsonSerializable(typeof(DailyRewardsModel))]
[JsonSerializable(typeof(UserProfile))]
[JsonSerializable(typeof(List<UserQuests>))]
[JsonSerializable(typeof(List<SessionDeckInfo>))]
[JsonSerializable(typeof(List<ActiveEventInfo>))]
sealed partial class SessionFormat : JsonSerializerContext;

/// <summary>The server may send null for a text that it doesn't have.</summary>
sealed class NullAsEmpty : JsonConverter<string>
{
    public override bool HandleNull => true;

    public override string Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => reader.GetString() ?? "";

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
