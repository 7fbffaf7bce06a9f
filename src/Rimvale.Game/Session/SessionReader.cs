using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The reader of JSON that the server sends inside a text.</summary>
static class SessionReader
{
    static readonly SessionFormat Format = SessionFormat.Default;

    /// <summary>Reads the rewards that the server granted. Returns null if there are none or they can't be read.</summary>
    public static MatchRewards? ReadRewards(string details)
    {
        try
        {
            return details is "" ? null : JsonSerializer.Deserialize(details, Format.MatchRewards);
        }
        catch (JsonException error)
        {
            Log.Error($"A reward can't be read, so the player gets it only after the next start: {error.Message}");
            return null;
        }
    }

    /// <summary>Reads the opponent that the server has chosen. Returns null if the text can't be read.</summary>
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

    /// <summary>Reads the player's league group. Returns null if there is none or it can't be read.</summary>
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

    /// <summary>
    /// Adds the prefix "o" to an id, if it is missing. The server may send bare numbers, but the game uses ids such as "o82".
    /// </summary>
    public static string AddPrefix(string id) => id is "" || id.Contains('o') ? id : $"o{id}";
}

/// <summary>
/// Generated code that reads the types that the start needs. Other types are read without it, which is slower the first time.
/// </summary>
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

/// <summary>A converter that reads null as an empty text, because the server may send null for a missing one.</summary>
sealed class NullAsEmpty : JsonConverter<string>
{
    public override bool HandleNull => true;

    public override string Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => reader.GetString() ?? "";

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
}
