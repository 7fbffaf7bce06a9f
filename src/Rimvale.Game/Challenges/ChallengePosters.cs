using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The posters of the challenges on the screen with the ways to play. Challenges with the same start and end share a poster.
/// </summary>
static class ChallengePosters
{
    public static IEnumerable<Poster> Of(MainGameHandler game)
    {
        if (!game.rgVDDataHolder.CanShowChallenges()) return [];
        return game.Managers!.rvChallengeDataManager.activeChallenges
            .GroupBy(static challenge => (challenge.timersInfo.start_time, challenge.timersInfo.end_time)).Select(group =>
            {
                var challenges = group.ToList();
                return new Poster(
                    $"Challenge {challenges[0].timersInfo.unique_id}",
                    game.commonCardResourceManager.GetGameTypeIcon(GAME_MODE.CHALLENGE), "challenge",
                    () => Tell(challenges, game.serverTimer.ServerTimeStamp), () => Open(game, challenges))
                {
                    Court = game.menuResourceManagement.GetScenery(challenges[0].Scenery),
                    LoadNext = challenges is [var only] ? () => new ChallengeRewardsViewInfo(only).Load(game.Host) : null,
                };
            });
    }

    static void Open(MainGameHandler game, List<ActiveChallengeData> challenges)
    {
        if (challenges is [var only]) game.OpenPanel(new ChallengeRewardsViewInfo(only));
        else if (challenges.FindAll(challenge => !challenge.IsOver(game.serverTimer.ServerTimeStamp)) is [var left])
            new ChallengeRewardsViewInfo(left).Open(game);
        else game.OpenPanel(new ChallegeModeViewHander(challenges));
    }

    static PosterNews? Tell(List<ActiveChallengeData> all, long now)
    {
        // Leave out challenges that have ended, unless the player can still claim a prize there.
        var challenges = all.FindAll(challenge => !challenge.IsOver(now));
        if (challenges is not [var first, ..]) return null;
        var (type, seconds) = first.GetTime(now);
        var isToCome = type == QUEST_TIME.START_TIME;
        var tickets = challenges.Sum(challenge => challenge.CountFreeTickets(now));
        return new(Wording.Plain(string.Join(" · ", challenges.Select(static challenge => challenge.mainConfigInfo.challengeName))))
        {
            Clock = seconds < 0 ? null : seconds,
            Tag = type switch
            {
                QUEST_TIME.GRACE_TIME => new("gold", "icons/star",
                    Wording.Plain(
                        challenges.Sum(static challenge => challenge.sessionInfo.points).ToString("N0", CultureInfo.CurrentCulture))),
                QUEST_TIME.END_TIME when tickets > 0 => new(
                    "leaf", "icons/ticket", new("free_tickets", Parameter: tickets.ToString(CultureInfo.CurrentCulture))),
                QUEST_TIME.END_TIME when challenges.TrueForAll(static challenge => challenge.IsAllTaken) =>
                    new("leaf", "icons/check", "challenge_all_taken"),
                _ => null,
            },
            Button = isToCome ? "look" : type == QUEST_TIME.GRACE_TIME ? "spend_points" : "play",
            IsOnlyToLook = isToCome,
        };
    }
}
