/*
 * Opens the game scene and lays the results of an invented match over it. Open builds a MatchEnd
 * from the sample player's session, and the flags choose between win, loss, cup, forfeit, full
 * slots and an absent server. The handler on Loaded shows the result, so it must be added before
 * Load is called.
 */
using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;

namespace Rimvale;

/// <summary>The results of a match at the harbour.</summary>
static class ResultScreens
{
    public static void Open(Host host, bool hasWon, bool areSlotsFull = false, bool isServerAway = false, bool isForfeit = false,
        bool isRematch = false, bool isCup = false)
    {
        var game = SamplePlayer.Open(host);
        var session = game.gameSessionManager;
        // Index 2 is the last of the three courts that SamplePlayer puts in the session's rooms.
        var room = game.rgVDDataHolder.itemListInfo[2];
        var parameters = new GameStartParameters(session).InitForTesting();
        var court = game.rgVDDataHolder.GetCourtModelWithID(room.courtID)!;
        parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, game.rgVDDataHolder.RGMasterValues));
        MainMenuManager.Register(host);
        GameScene.Register(host, () => new DummyMetaGameAdapter(parameters));
        // Only a win outside the cup brings a box. Its 28,800 seconds are 8 hours.
        var box = !hasWon || isCup ? null : new BoxesSessionInfo
        {
            entity_id = room.ID, box_type = game.rgVDDataHolder.rewardBoxTypes[0].code, unlock_duration = "28800",
            slot_number = areSlotsFull ? BoxesSessionInfo.NoSlot : "1", coins = isServerAway ? 0 : 70,
        };
        // The numbers belong together: Mila's 1236 trophies become 1248 with the 12 won, or 1230
        // without the 6 lost.
        var end = new MatchEnd(hasWon, room, room.Cost[0].Coins, isCup ? 0 : hasWon ? 12 : 6, box)
        {
            Player = new("Mila", host.Art["portraits/mila"], "o89", hasWon ? 1250 : 850, hasWon ? 1248 : 1230),
            Opponent = new("Otto", host.Art["portraits/otto"], "o84", hasWon ? 750 : 1150, hasWon ? 1278 : 1296),
            Tournament = isCup ? (game.Tournament.Name, 1) : null,
            Thrown = 12,
            Made = 7,
            IsForfeit = isForfeit,
            Quests = Move(game.quests),
        };
        session.SpecialStats.main_win_streak_lost = !hasWon;
        host.Scenes.Loaded.Add(scene =>
        {
            if (scene.Name == GameScene.Name) RVGameOver.Open(game, end);
            // The deadline is worked out when the alert opens, so the delay of 3 takes nothing
            // from the time to answer.
            if (isRematch)
                game.After(3, () =>
                    game.CreateAlert(RematchAlert.MakeQuestion(end, host.Clock.RealNow + Rematch.SecondsToAnswer, static _ => { })));
        });
        host.Scenes.Load(GameScene.Name);
    }

    /// <summary>Returns the progress that the match brought in two quests. It completes the first one.</summary>
    static List<QuestMove> Move(RVQuestDataManager quests)
    {
        // The first quest is completed before the halves are taken: 5 of 7 becomes 7 of 7 and
        // gives 7 / 2 = 3, while a second one at 9 gives 4. This changes the very objects that
        // Daily returned. With no match the result is an empty list.
        List<UserQuests> moved = [.. quests.Daily.Where(static quest => quest.goal > 1 && !quest.IsFinished).Take(2)];
        if (moved is not []) moved[0].progress = moved[0].goal;
        return moved.ConvertAll(static quest => new QuestMove(quest, quest.progress / 2));
    }
}
