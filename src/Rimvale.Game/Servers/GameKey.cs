using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The key to a saved game, which proves to the server that the game is the player's.</summary>
/// <param name="Login">The nonce of a first login that the server hasn't responded to yet. Empty otherwise.</param>
/// <param name="Account">The player's id at the server; empty before the first login.</param>
/// <param name="Folder">The folder of the saved game's files, with "/" at the end. Empty for the first saved game on a machine.</param>
/// <param name="Server">The permanent identity of the game's server; empty while it is unknown.</param>
/// <param name="Name">The player's last known name, which the list of saved games shows.</param>
/// <param name="IsVisit">
/// Whether the saved game began on another machine and was opened here by signing in to its account. Its key is deleted when the player
/// signs out.
/// </param>
/// <param name="LastOpened">A number that is highest for the saved game that was opened last.</param>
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
