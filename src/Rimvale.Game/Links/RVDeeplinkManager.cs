namespace Rimvale.Game;

/// <summary>
/// The links with which players become friends or join a team. An opened link waits until the player is in the menu, without a lesson or a
/// match. In the menu, players can also paste a link.
/// </summary>
public sealed class RVDeeplinkManager(MainGameHandler game) : Component, IUIParent
{
    /// <summary>Whether the player is in the menu and has time for a link: no lesson, no match, and no search for an opponent.</summary>
    bool IsAtHome => game.runTimeInfoHandler.currentScene == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU)
        && game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD) && !game.IsInLesson
        && Host.Find<MatchMakingManager>() is null;

    /// <summary>Copies a link that makes whoever opens it a friend of the player. A tooltip on the pressed button confirms it.</summary>
    public void ShareFriendRequestWithPublicUrl() => Copy(LinkPayload.Write(new FriendModel(
        game.gameSessionManager.ProfileName, game.gameSessionManager.UserID, GameInviteType.GameIviteAll, game.PlayerIdentity.FriendCode,
        game.PlayerIdentity.Server)));

    /// <summary>
    /// Copies a link that lets the given player, and nobody else, into this player's team. A tooltip on the pressed button says whether
    /// that worked.
    /// </summary>
    public void ShareInviteTeamRequestWithPublicUrl(string userId, string name)
    {
        var team = game.runTimeInfoHandler.currentUserClanId;
        game.teamAPIHandler.InviteByLink(userId, isInvited =>
        {
            if (isInvited)
                Copy(LinkPayload.Write(new InviteTeamModel(TeamInviteType.TeamInviteAll, name, userId, team, game.PlayerIdentity.Server)));
            else Say("failed_to_update");
        });
    }

    protected override void OnFrame()
    {
        if (!IsAtHome) return;
        // Pasted text may have nothing to do with the game.
        if (IsPasted() && Host.Input.Clipboard.Text is var pasted && LinkPayload.IsLink(pasted)) Host.OpenedLink = pasted;
        if (Host.OpenedLink is null) return;
        // Wait until all alerts are closed. Otherwise, a player who opens the same link repeatedly would get an alert for each time.
        if (game.popupController.Unanswered.Count == 0) VdInitCompleted();
    }

    /// <summary>Handles the opened link, if there is one.</summary>
    void VdInitCompleted()
    {
        if (Host.OpenedLink is not { } link) return;
        Host.OpenedLink = null;
        switch (LinkPayload.Read(link))
        {
            case FriendModel friend:
                AddFriend(friend, FindOtherServer(link, friend.Server));
                break;
            case InviteTeamModel invitation:
                Join(invitation, FindOtherServer(link, invitation.Server));
                break;
            default:
                Tell("link_broken");
                break;
        }
    }

    /// <param name="otherServer">See <see cref="FindOtherServer"/>.</param>
    void AddFriend(FriendModel sender, string? otherServer) => game.teamAPIHandler.AddFriendToUser(sender.Username, sender.Code, friend =>
    {
        if (friend is null) TellFailure(otherServer, () => AddFriend(sender, otherServer));
        else if (friend.username == game.gameSessionManager.UserID) Tell("link_own");
        else
        {
            Tell(new(RVConstants.Alert_DeeplinkgCallBackFrom, Parameter: friend.profileName));
            // The player may get coins for a new friend.
            game.OwedRewards.Refresh();
        }
    });

    /// <param name="otherServer">See <see cref="FindOtherServer"/>.</param>
    void Join(InviteTeamModel invitation, string? otherServer)
    {
        var (teams, own) = (game.teamAPIHandler, game.gameSessionManager.UserID);
        // Linking a social account gives the player another user id. Invitations for their original id stay valid.
        if (invitation.Username != own && invitation.Username != game.PlayerIdentity.Account) Refuse(otherServer, "link_for_other");
        else if (invitation.teamID == game.runTimeInfoHandler.currentUserClanId) TellOfTeam();
        else if (teams.HasTeam) Tell("link_has_team");
        else teams.JoinUserToClanByInvite(invitation.teamID, own, hasJoined =>
        {
            if (hasJoined) TellOfTeam();
            else TellFailure(otherServer, () => Join(invitation, otherServer));
        });

        void TellOfTeam() => Tell(new("link_joined", Parameter: game.runTimeInfoHandler.currentClanName));
    }

    void TellFailure(string? otherServer, Action tryAgain)
    {
        if (game.InternetValidator.IsInternetAvailable) Refuse(otherServer, "link_refused");
        else game.CreateAlertAfterMatch(new("link_unanswered", [RVConstants.Cancel, RVConstants.Try_Again], answer =>
        {
            if (answer == RVConstants.Try_Again) tryAgain();
        })
        { Title = RVConstants.DeepLink });
    }

    /// <summary>
    /// Tells the player why the link failed. If it comes from another server, tells them that instead, because this server doesn't know the
    /// sender. A new link wouldn't help either.
    /// </summary>
    void Refuse(string? otherServer, Wording why) => Tell(otherServer is null ? why : new("link_elsewhere", Parameter: otherServer));

    /// <summary>
    /// If a link comes from another server, returns that server's address, otherwise null. Players can reach the same server by different
    /// addresses, so the address in the link isn't enough to tell.
    /// </summary>
    /// <param name="server">The identity of the server in the link's payload.</param>
    string? FindOtherServer(string link, string server) =>
        Uri.TryCreate(link, UriKind.Absolute, out var page) && page.Scheme is "http" or "https" && !game.Servers.IsOwnAddress(page)
        && (server is "" || server != game.PlayerIdentity.Server)
            ? page.GetLeftPart(UriPartial.Authority)
            : null;

    void Tell(Wording what) => game.CreateAlertAfterMatch(new(what) { Title = RVConstants.DeepLink });

    void Copy(string payload)
    {
        Host.Input.Clipboard.Text = game.Servers.Locate(LinkPayload.Page + payload);
        Say("link_copied");
    }

    void Say(Wording words)
    {
        if (Host.CurrentAction?.From.IfAlive()?.Find<Area>() is { } button) button.Tooltip(words);
        else this.Toast(words);
    }

    bool IsPasted()
    {
        if (Host.Focus.Current is TextField) return false;
        foreach (var stroke in Host.Input.Strokes)
            if (stroke is { Key: Key.V, HasCommand: true })
                return true;
        return false;
    }
}
