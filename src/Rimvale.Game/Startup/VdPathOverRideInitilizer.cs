namespace Rimvale.Game;

/// <summary>Lets those who try something out play in another part of the server, which they name by its game code.</summary>
static class VdPathOverRideInitilizer
{
    /// <summary>Goes there, if the server knows the code. Otherwise it says so, and the game stays where the server has led it.</summary>
    public static IEnumerator<Wait> OverRideGameCode(MainGameHandler game, string gameCode)
    {
        WebRequestInfo reply = null!;
        var url = $"{game.Servers.GetUrlPrefix(Uri.EscapeDataString(gameCode))}/users/getTimeStamp.json";
        yield return Wait.For(game.Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, url, "gameCode", answer => reply = answer)));
        if (reply.isSuccess)
        {
            game.runTimeInfoHandler.gameCode = gameCode;
            // The copy on this machine is of the other part, and the next one will be of this.
            game.Host.Settings.Set(RVConstants.RefineGameInfo, gameCode);
            yield break;
        }
        var isRead = false;
        game.CreateAlert(new(RVConstants.Please_enter_valid_Gamecode, [RVConstants.Ok], _ => isRead = true)
        {
            Title = RVConstants.Invaild_GameCode, AnalyticsId = RVConstants.Alert_Cheat_Panel,
        });
        yield return Wait.Until(() => isRead);
    }
}
