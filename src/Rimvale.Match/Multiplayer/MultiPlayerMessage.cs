using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Match;

/// <summary>The types of messages between two players. Recorded matches contain their numbers.</summary>
public enum MultiPlayerMessageType
{
    None, UserName, SelfReady, Ready, ThrowBall, CardSelected, GameOver, RematchAsk, CardPlayed, BallAppeared, BallResolved, TimeTick,
    RematchAnswerYes, RematchAnswerNo, ThrowingEnded, CardResolved, IntermediaryBallScoreEvent, InAirBallPush, ReadyToBeginTieRound,
    InBackGround, CardDrawn, TugOfWarLost,
}

/// <summary>
/// A message from one player's game to the other's. The match log consists of such messages, too. Positions are from the view of the
/// sender, who throws at the hoop on the left. The properties have the order of the JSON, in which some optional values are lists with one
/// item or none.
/// </summary>
public sealed record MultiPlayerMessage
{
    public MultiPlayerMessage()
    {
    }

    public MultiPlayerMessage(MultiPlayerMessageType type) => mT = type;

    public MultiPlayerMessageType mT { get; set; }

    /// <summary>When the message takes effect: the sender's play time in seconds, plus 1000 for each tie round.</summary>
    public float ts { get; set; }

    /// <summary>The sender's tie round.</summary>
    public int cTRN { get; set; }

    // The sender: id, name, league, id on the server, trophies, level, and further data such as the colour.
    public string? uID { get; set; }
    public string? uN { get; set; }
    public string? uLg { get; set; }
    public string? sID { get; set; }
    public long uT { get; set; }
    public long uLv { get; set; }
    public List<AdditionalUserInfo>? aUIL { get; set; }

    /// <summary>Whether a resolved card belongs to the sender.</summary>
    public bool sP { get; set; }

    /// <summary>The zone that the ball is thrown from.</summary>
    public int a { get; set; }

    // A card: its id in the catalogue and in the match, its slot in the hand, and the context in which it was played.
    public string? cCID { get; set; }
    public string? uCID { get; set; }
    public int sI { get; set; }
    public CardContextData? ccd { get; set; }

    /// <summary>The name of the sender's court.</summary>
    public string? cN { get; set; }

    /// <summary>The sender's play time in seconds.</summary>
    public float pT { get; set; }

    /// <summary>The tie round that the sender is ready for.</summary>
    public int tRNTB { get; set; }

    public List<MultiplayerBallData>? mBDL { get; set; }
    public List<MultiplayerCardData>? cData { get; set; }

    // A ball: its id on the network (not used), its id in the match, its position, velocity and spin, and the impulse that pushed it.
    public int pVID { get; set; }
    public int gBID { get; set; }
    public Vector2 bP { get; set; }
    public Vector2 bV { get; set; }
    public float bAV { get; set; }
    public Vector2 iABPI { get; set; }

    /// <summary>Whether a thrown ball must bounce off the floor before it can score. Games up to version 1.1.0 don't send this.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public bool? bMB { get; set; }

    public List<BallThrowResult>? bRL { get; set; }
    public List<CardResults>? cRL { get; set; }

    /// <summary>Whether the opponent sent the message. Not used.</summary>
    [JsonIgnore]
    public bool isEnemyMessage { get; set; }

    /// <summary>The ball's path. It isn't part of the message's JSON text, but is sent together with the text.</summary>
    [JsonIgnore]
    public RGBall.BallPath? ballPath { get; set; }

    /// <summary>Whether the sender's game is in the background. Not used, because the server reports that.</summary>
    public bool isInBackGround { get; set; }

    /// <summary>The number of the message, from 1. Ticks of the clock have none.</summary>
    public long messageID { get; set; }

    [JsonIgnore]
    public AdditionalUserInfo? aUI { get => aUIL?.FirstOrDefault(); set => aUIL = ListOf(value); }

    [JsonIgnore]
    public MultiplayerBallData? mBD { get => mBDL?.FirstOrDefault(); set => mBDL = ListOf(value); }

    [JsonIgnore]
    public BallThrowResult? bR { get => bRL?.FirstOrDefault(); set => bRL = ListOf(value); }

    [JsonIgnore]
    public CardResults? cR { get => cRL?.FirstOrDefault(); set => cRL = ListOf(value); }

    public static MultiPlayerMessage ToMessage(string text) => MatchJson.Read<MultiPlayerMessage>(text);

    /// <summary>Returns the text to send. Clock ticks are sent often, so they have a shorter form.</summary>
    public string ConvertToTransmitString() =>
        mT == MultiPlayerMessageType.TimeTick ? MultiplayerTimeTickMessage.ConvertToTimeTickString(this) : ToString();

    public override string ToString() => MatchJson.Write(this);

    static List<T> ListOf<T>(T? item) where T : class => item is null ? [] : [item];
}

public sealed record MultiplayerTimeTickMessage(MultiPlayerMessageType mT, float ts, float pT, int cTRN)
{
    public static string ConvertToTimeTickString(MultiPlayerMessage message) =>
        MatchJson.Write(new MultiplayerTimeTickMessage(message.mT, message.ts, message.pT, message.cTRN));
}

/// <summary>The player's colour, portrait and trophies at stake, for the opponent's game. Older games send only the colour.</summary>
public sealed record AdditionalUserInfo
{
    public byte r { get; set; }
    public byte g { get; set; }
    public byte b { get; set; }

    /// <summary>The name by which the opponent's game can find the player's portrait.</summary>
    public string? face { get; set; }

    // The trophies that the player gets for winning this match, and those that a loss costs.
    public long win { get; set; }
    public long loss { get; set; }

    public void SetProfileColor(Color color) => (r, g, b) = (color.R, color.G, color.B);
}

/// <summary>
/// The JSON format of messages and match logs. Properties that are null are written as empty texts, lists or objects.
/// </summary>
static class MatchJson
{
    static readonly JsonSerializerOptions Options = new()
    {
        TypeInfoResolver = MatchFormat.Default.WithAddedModifier(WriteMissingAsEmpty),
        IgnoreReadOnlyProperties = true,
        Converters = { new VectorFormat(), new ColorFormat() },
    };

    public static string Write<T>(T record) => JsonSerializer.Serialize(record, (JsonTypeInfo<T>)Options.GetTypeInfo(typeof(T)));

    public static T Read<T>(string text) =>
        JsonSerializer.Deserialize(text, (JsonTypeInfo<T>)Options.GetTypeInfo(typeof(T)))
        ?? throw new JsonException("The JSON contains no object.");

    static void WriteMissingAsEmpty(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
        {
            if (property.PropertyType.IsValueType || property.Get is not { } get) continue;
            object? empty = null;
            property.Get = it => get(it)
                ?? (empty ??= property.PropertyType == typeof(string) ? "" : Options.GetTypeInfo(property.PropertyType).CreateObject!());
        }
    }

    sealed class VectorFormat : JsonConverter<Vector2>
    {
        public override Vector2 Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            using var value = JsonDocument.ParseValue(ref reader);
            return new(Get(value, "x"), Get(value, "y"));
        }

        public override void Write(Utf8JsonWriter writer, Vector2 value, JsonSerializerOptions options)
        {
            writer.WriteStartObject();
            writer.WriteNumber("x", value.X);
            writer.WriteNumber("y", value.Y);
            writer.WriteEndObject();
        }
    }

    sealed class ColorFormat : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            using var value = JsonDocument.ParseValue(ref reader);
            return new(Channel("r"), Channel("g"), Channel("b"), Channel("a"));

            byte Channel(string name) => (byte)MathF.Round(Math.Clamp(Get(value, name), 0, 1) * 255);
        }

        public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options)
        {
            writer.WriteStartObject();
            writer.WriteNumber("r", value.R / 255f);
            writer.WriteNumber("g", value.G / 255f);
            writer.WriteNumber("b", value.B / 255f);
            writer.WriteNumber("a", value.A / 255f);
            writer.WriteEndObject();
        }
    }

    static float Get(JsonDocument value, string name) => value.RootElement.TryGetProperty(name, out var number) ? number.GetSingle() : 0;
}

[JsonSerializable(typeof(MultiPlayerMessage))]
[JsonSerializable(typeof(MultiplayerTimeTickMessage))]
[JsonSerializable(typeof(MultiplayerMatchLog))]
sealed partial class MatchFormat : JsonSerializerContext;
