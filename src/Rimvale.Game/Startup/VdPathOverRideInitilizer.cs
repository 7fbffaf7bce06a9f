namespace Rimvale.Game;

/// <summary>Lets those who make the game move to another part of the server, by its game code. Players can't.</summary>
public sealed class VdPathOverRideInitilizer(MainGameHandler game) : Component
{
    /// <summary>Whether this build may.</summary>
    public static bool IsAvailable => RVConstants.IsDevelopment;

    /// <summary>Begins the game anew with what the server has under a code, if it knows that.</summary>
    public void OverRideGameCode(string gameCode)
    {
        if (gameCode == "") TellInvalid();
        else Run(GameCodeIsActive());

        IEnumerator<Wait> GameCodeIsActive()
        {
            WebRequestInfo reply = null!;
            var url = $"{game.Servers.GetUrlPrefix(Uri.EscapeDataString(gameCode))}/users/getTimeStamp.json";
            yield return Wait.For(Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, url, "gameCode", answer => reply = answer)));
            if (!reply.isSuccess)
            {
                TellInvalid();
                yield break;
            }
            game.runTimeInfoHandler.gameCode = gameCode;
            Host.Settings.Set("GameCode", gameCode);
            Host.Settings.Set(RVConstants.RefineGameInfo, "1");
            game.ReloadGame();
        }
    }

    void TellInvalid() => game.CreateAlert(new(RVConstants.Please_enter_valid_Gamecode)
    {
        Title = RVConstants.Invaild_GameCode, AnalyticsId = RVConstants.Alert_Cheat_Panel,
    });
}
