namespace Rimvale.Game;

/// <summary>The posters of the special events on the screen with the ways to play.</summary>
static class SpecialEventPosters
{
    public static IEnumerable<Poster> Of(MainGameHandler game)
    {
        if (game.specialEventsManager is not { } events) return [];
        return events.RunningEvents.Where(static streak => streak.gameType != RGGameType.Regular).ToList().ConvertAll(streak =>
        {
            return new Poster($"Event {streak.code}", FindPicture(game.Host.Art, streak), Wording.Plain(streak.titleText ?? ""), Tell,
                () => Enter(game, events, streak))
            {
                Court = game.menuResourceManagement.GetScenery(events.SceneryOf(streak)),
                LoadNext = () => events.MakeScreen(streak).Load(game.Host),
            };

            PosterNews? Tell() =>
                events.GetTimeLeft(streak) <= 0 ? null : new(Wording.Plain(SpecialEventStartScreen.WriteRules(streak).Split('\n')[0]))
                {
                    Clock = events.GetTimeLeft(streak),
                    Tag = events.GetFee(streak) is > 0 and var fee
                        ? PosterTag.Fee("icons/gem", fee, game.gameSessionManager.HudInfo.cash >= fee)
                        : null,
                };
        });
    }

    /// <summary>Returns the event's own picture, or a lantern if it has none: every event has a row of them.</summary>
    static Picture FindPicture(Art art, RGStreak streak) =>
        $"events/poster-{streak.code}" is var own && art.Has(own) ? art[own] : art["home/mode-event"];

    /// <summary>Opens the event. If the player can't pay, offers gems instead, unless there are still prizes to collect.</summary>
    static void Enter(MainGameHandler game, SpecialEventsManager events, RGStreak streak)
    {
        var screen = events.MakeScreen(streak);
        if (screen is SpecialEventGameOverScene || game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, events.GetFee(streak)))
            game.OpenPanel(screen);
    }
}
