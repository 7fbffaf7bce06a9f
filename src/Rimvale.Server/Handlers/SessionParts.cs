namespace Rimvale.Server;

/// <summary>The parts of a player's session. A game reads them all when it starts, and some of them again later.</summary>
static class SessionParts
{
    [GameStateQuery]
    static TutorialProgress GetLessons(Player player) => player.tutorial;

    [GameStateQuery]
    static BallsInfo GetBalls(Player player) => new(player.balls);

    [GameStateQuery]
    static CardsInfo GetCards(Player player) => new(player.cards);

    [GameStateQuery]
    static SlotBoxesInfo GetSlotBoxes(Player player) =>
        new(player.match_box is { } box ? [.. player.regularBoxes, box] : player.regularBoxes);

    [GameStateQuery]
    static FreeBoxesInfo GetFreeBoxes(RequestContext context, Player player) =>
        // Players saved by an older server have no free boxes. The server adds them when it starts. If that failed, return new ones.
        new(player.specialBoxes is [] ? Player.NewFreeBoxes(context.Game, context.Now) : player.specialBoxes);

    [GameStateQuery]
    static RoomsInfo GetRooms(Player player) => new(player.rooms);

    [GameStateQuery]
    static SpecialStats GetSpecialStats(RequestContext context, Player player) => RewardVideos.GetToday(context, player);

    [GameStateQuery]
    static DailyRewardsModel GetDailyRewards(Player player) => player.deals;

    [GameStateQuery]
    static UserProfile GetProfile(Player player) => player.profile;

    [GameStateQuery]
    static OffersInfo GetOffers(Player player) => new(player.offer);

    [GameStateQuery]
    static QuestsInfo GetQuests(Player player) => player.quests;

    [GameStateQuery]
    static CalendarInfo GetCalendar(Player player) => player.calendar;

    [GameStateQuery]
    static OwedInfo GetOwed(Player player) => player.owed;

    [GameStateQuery]
    static MissedMatches GetMissed(Player player) => player.missed;

    [GameStateQuery]
    static DecksInfo GetDecks(Player player) => new(player.deck);

    [GameStateQuery]
    static EventRun GetEventRun(Player player) => player.event_run;

    [GameStateQuery]
    static EventsInfo GetEvents(RequestContext context, Player player)
    {
        var now = context.Now.ToUnixTimeSeconds();
        return new([.. ChallengeRuns.GetOpen(context.Game, now)]) { events_due = ChallengeRuns.GetNextChange(context.Game, now) };
    }
}
