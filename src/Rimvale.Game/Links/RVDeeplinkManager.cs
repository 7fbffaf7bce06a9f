namespace Rimvale.Game;

/// <summary>The links by which players become friends or come into a team.</summary>
public sealed class RVDeeplinkManager(MainGameHandler game) : Component, IPlace
{
    /// <summary>Copies a link that makes whoever opens it a friend of the player. The button that asked for it says so.</summary>
    public void ShareFriendRequestWithPublicUrl() => Copy(LinkPayload.Write(new FriendModel(
        game.gameSessionManager.ProfileName, game.gameSessionManager.UserID, GameInviteType.GameIviteAll, game.playerIdentity.FriendCode)));

    /// <summary>Copies a link that lets one player into the own team, and nobody else. The button that asked for it says so.</summary>
    public void ShareInviteTeamRequestWithPublicUrl(string userId, string name) => Copy(LinkPayload.Write(new InviteTeamModel(
        TeamInviteType.TeamInviteAll, name, userId, game.runTimeInfoHandler.currentUserClanId)));

    void Copy(string payload)
    {
        Host.Input.Clipboard.Text = game.Servers.Locate(LinkPayload.Page + payload);
        if (Host.Errand?.From.IfAlive()?.Find<Area>() is { } button) button.Tooltip("link_copied");
        else this.Toast("link_copied");
    }
}
