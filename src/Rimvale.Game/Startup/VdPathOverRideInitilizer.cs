namespace Rimvale.Game;

/// <summary>
/// The switch to another game on a server that has several, for testing. <see cref="ServerSettings.GameCode"/> selects the game.
/// </summary>
static class VdPathOverRideInitilizer
{
    /// <summary>
    /// Switches to the game with this code. If the server has no such game, shows an alert and stays in the game that the server has
    /// chosen.
    /// </summary>
    public static IEnumerator<Wait> OverRideGameCode(MainGameHandler game, string gameCode)
    {
        WebRequestInfo reply = null!;
        var url = $"{RestAttribute.GetFolder(Uri.EscapeDataString(gameCode))}/users/getTimeStamp.json";
        yield return Wait.For(game.Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, url, "gameCode", answer => reply = answer)));
        if (reply.isSuccess)
        {
            game.runTimeInfoHandler.gameCode = gameCode;
            // This setting forces a download of the configuration, because the saved copy belongs to another of the server's games. It
            // stays set, so that the next start without a game code downloads the configuration as well.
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
