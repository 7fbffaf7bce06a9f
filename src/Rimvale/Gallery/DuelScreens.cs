using Rimvale.Rules;

namespace Rimvale;

/// <summary>Notices about friends, such as challenges, shown one after the other.</summary>
static class DuelScreens
{
    public static void OpenNotices(Host host)
    {
        HomeScreen.Open(host, MENU_SCREEN.HOME);
        var game = MainGameHandler.Find(host)!;
        var end = game.serverTimer.ServerTimeStampInMilliSec + PlayVsFriendsController.ChallengeSeconds * 900;
        host.Scenes.Loaded.Add(_ => game.Run(Show(
            new(InGameNotificationType.PvpRequest, "otto", "Otto", static _ => { })
            {
                Court = game.rgVDDataHolder.itemListInfo[2], End = end
            },
            new(InGameNotificationType.Online, "ida", "Ida", static _ => { }),
            new(InGameNotificationType.Online, "otto", "Wolfgang Amadeus", static _ => { }) { Others = ["Bartholomew Finn"] },
            new(InGameNotificationType.PvpRequestRejected, "kofi", "Kofi", static _ => { }),
            new(InGameNotificationType.TimeOut, "nils", "Nils", static _ => { }))));

        IEnumerator<Wait> Show(params FriendNotice[] notices)
        {
            // Show all notices twice: first at the top, then at the bottom, where they appear while a panel is open.
            foreach (var isLow in (bool[])[false, true])
                foreach (var notice in notices)
                {
                    NotificationView view = null!;
                    view = NotificationView.Open(game, notice, isLow, (_, _) => view.Leave());
                    yield return Wait.Until(() => view.IsDestroyed);
                }
        }
    }
}
