using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The key to a game: what proves to its server that the game is the player's.</summary>
/// <param name="Login">The nonce of a first login that wasn't answered yet.</param>
/// <param name="Account">The player's id at the server; empty before the first login.</param>
/// <param name="Folder">The folder of the game's own files, with "/" at the end. The first game on a machine has none of its own.</param>
/// <param name="Server">The lasting identity of the game's server; empty if the server hasn't told it yet.</param>
/// <param name="Name">The player's last known name, by which players find their game.</param>
/// <param name="IsVisit">
/// Whether the game began elsewhere and came here by signing in at its account. Its key is deleted when the player signs out.
/// </param>
/// <param name="LastOpened">Orders the games by when they were last opened: the highest is the latest.</param>
public sealed record GameKey(
    string Login,
    string Account,
    string Secret,
    string Folder = "",
    string Server = "",
    string Name = "",
    bool IsVisit = false,
    int LastOpened = 0)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => Account;
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(GameKey))]
sealed partial class GameKeyFormat : JsonSerializerContext;
