using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The bus of the panels. Messages are JSON, and each panel hears all of them until it is destroyed.</summary>
public sealed class VaziRizaEvents
{
    public Signal<Action<string>> Message { get; } = new();

    /// <summary>Tells all panels that something has happened.</summary>
    public void Send(string eventName) =>
        Message.Tell?.Invoke(JsonSerializer.Serialize(new("Event", eventName), VaziRizaFormat.Default.VaziRizaMessage));
}

/// <summary>A message that says no more than that something has happened.</summary>
/// <param name="messageType">Always "Event".</param>
/// <param name="data">What has happened.</param>
public sealed record VaziRizaMessage(string? messageType = null, string? data = null)
{
    /// <summary>What has happened, or an empty text when the message is of another kind.</summary>
    public static string GetVaziRizaMessage(string message)
    {
        try
        {
            return JsonSerializer.Deserialize(message, VaziRizaFormat.Default.VaziRizaMessage) is { messageType: "Event", data: { } data } ? data : "";
        }
        catch (JsonException)
        {
            return "";
        }
    }
}

[JsonSerializable(typeof(VaziRizaMessage))]
sealed partial class VaziRizaFormat : JsonSerializerContext;

/// <summary>Tells the panels that one of them has gone.</summary>
public sealed class BackButtonCallBacks
{
    /// <summary>Called with the name of the panel from which the other one had been opened.</summary>
    public Signal<Action<string>> OnBack { get; } = new();

    /// <summary>Called with the name of the panel, and of the one from which it had been opened. Others may still want to go back to it.</summary>
    internal Signal<Action<string, string>> OnGone { get; } = new();
}
