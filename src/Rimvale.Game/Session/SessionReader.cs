using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>Reads what the server sends as JSON within a text.</summary>
static class SessionReader
{
    static readonly SessionFormat Format = SessionFormat.Default;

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

    /// <summary>Reads the player's group of a league, which comes as JSON within a text; nothing when there is none.</summary>
    public static League? ReadLeague(string details)
    {
        try
        {
            return details is "" ? null : JsonSerializer.Deserialize(details, Format.League);
        }
        catch (JsonException error)
        {
            Log.Warning($"The player's league can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>The server may send bare numbers, but everybody here knows a thing by the number behind an "o".</summary>
    public static string AddPrefix(string id) => id is "" || id.Contains('o') ? id : $"o{id}";
}

/// <summary>What is needed at the start is ready by then. What isn't here can be read as well, a little later.</summary>
[JsonSourceGenerationOptions(Converters = [typeof(NullAsEmpty)])]
[JsonSerializable(typeof(MatchRewards))]
[JsonSerializable(typeof(PVPMatchMakingInfo))]
[JsonSerializable(typeof(League))]
[JsonSerializable(typeof(TutorialProgress))]
[JsonSerializable(typeof(BallsInfo))]
[JsonSerializable(typeof(CardsInfo))]
[JsonSerializable(typeof(SlotBoxesInfo))]
[JsonSerializable(typeof(FreeBoxesInfo))]
[JsonSerializable(typeof(RoomsInfo))]
[JsonSerializable(typeof(SpecialStats))]
[JsonSerializable(typeof(DailyRewardsModel))]
[JsonSerializable(typeof(UserProfile))]
[JsonSerializable(typeof(QuestsInfo))]
[JsonSerializable(typeof(DecksInfo))]
[JsonSerializable(typeof(EventRun))]
[JsonSerializable(typeof(EventsInfo))]
[JsonSerializable(typeof(OffersInfo))]
sealed partial class SessionFormat : JsonSerializerContext;

/// <summary>The server may send null for a text that it doesn't have.</summary>
sealed class NullAsEmpty : JsonConverter<string>
{
    public override bool HandleNull => true;

    public override string Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => reader.GetString() ?? "";

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
