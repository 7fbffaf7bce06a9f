using System.Text.Json.Nodes;

namespace Rimvale.Game.Tests;

/// <summary>Signs a player in as the game does at its start: who are you, here is your configuration, here is your session.</summary>
static class SignIn
{
    /// <summary>The steps of the start. Whatever goes wrong ends them with an error.</summary>
    public static IEnumerator<Wait> Run(MainGameHandler game, Action onCompleted)
    {
        var local = game.gameSessionManager.userLocalDB;
        WebRequestInfo answer = null!;

        yield return Ask(WEB_REQUEST_TYPE.POST, $"{game.Servers.RestHost}/users/gameStart.json", new Dictionary<string, string>
        {
            ["gameVersion"] = game.RVNativeHelper.GameVersion,
            ["username"] = game.gameSessionManager.UserID,
            ["platform"] = "android",
            ["buildtype"] = "production",
        });
        var start = JsonNode.Parse(answer.callBackData)!;
        game.runTimeInfoHandler.gameCode = (string)start["gameCode"]!;
        game.serverTimer.ServerStartTimeInMilliSec = long.Parse((string)start["ctms"]!);

        if (!(bool)start["isLogin"]! || !game.playerIdentity.IsKnown)
        {
            var isAdded = false;
            game.vdApiHandler.AddUser(() => isAdded = true);
            yield return Wait.Until(() => isAdded);
        }

        var version = (string)start["version"]!;
        if (local.gameInfoVersion == version && game.gameInfoFiles.LoadSavedData() is { } saved)
        {
            game.InstallConfiguration(saved);
        }
        else
        {
            yield return Ask(WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery(
                $"{game.URL_PREFIX}/game-info/download.json", ("username", local.userID), ("language", "en")));
            game.InstallConfiguration(game.gameInfoFiles.RefineGameInfo(answer.callBackData));
            local.gameInfoVersion = version;
        }

        game.serverGameState.InitiateSessionDownload(() =>
        {
            game.IntializeAllManagers();
            game.gameSessionManager.SetMaxUnlockedCourt();
            onCompleted();
        });

        Wait Ask(WEB_REQUEST_TYPE type, string url, IReadOnlyDictionary<string, string>? form = null, string? nonce = null) => Wait.For(game.Run(
            game.webRequestHandler.Request(type, url, "start", reply =>
            {
                if (!reply.isSuccess) throw new InvalidOperationException(reply.errorDescription);
                answer = reply;
            }, form, nonce: nonce)));
    }
}
