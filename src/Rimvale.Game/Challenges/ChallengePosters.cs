using System.Globalization;

namespace Rimvale.Game;

/// <summary>The challenges among the ways to play. Runs of one event share a poster.</summary>
static class ChallengePosters
{
    public static IEnumerable<Poster> Of(MainGameHandler game)
    {
        if (!game.rgVDDataHolder.CanShowChallenges()) return [];
        return game.managers!.rvChallengeDataManager.activeChallenges.GroupBy(static challenge => challenge.timersInfo.unique_id).Select(group =>
        {
            var challenges = group.ToList();
            return new Poster(
                $"Challenge {group.Key}", game.commonCardResourceManager.GetGameTypeIcon(GAME_MODE.CHALLENGE), "challenge",
                () => Tell(challenges[0], game.serverTimer.ServerTimeStamp), () => game.CreateAlert(new("challenge_to_come") { Title = Wording.Plain(challenges[0].mainConfigInfo.challengeName) }));
        });
    }

    static PosterNews? Tell(ActiveChallengeData challenge, long now)
    {
        var (type, seconds) = challenge.GetTime(now);
        if (challenge.ChallengeExpired || seconds == -2) return null;
        var isToCome = type == QUEST_TIME.START_TIME;
        return new(Wording.Plain(challenge.mainConfigInfo.challengeName))
        {
            Clock = seconds < 0 ? null : seconds,
            Tag = (type, challenge.sessionInfo.free_tickets) switch
            {
                (QUEST_TIME.GRACE_TIME, _) => new("gold", "icons/star", "spend_points"),
                (QUEST_TIME.END_TIME, > 0 and var tickets) => new(
                    "leaf", "icons/ticket", new(tickets == 1 ? "free_ticket" : "free_tickets", Parameter: tickets.ToString(CultureInfo.CurrentCulture))),
                _ => null,
            },
            Button = isToCome ? "look" : "play",
            IsOnlyToLook = isToCome,
        };
    }
}
