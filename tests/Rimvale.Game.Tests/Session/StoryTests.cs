/*
 * Plays generated stories against a real server that is reached through a gate, and checks that
 * the game and the server end up with the same state. The test draws the steps of a story from a
 * seed and passes them to `Story.Tell`, which carries out a step if it is possible at that moment.
 * Some steps only leave changes in the game's outbox, while those that need an answer call
 * `Arrive` first or while they wait. `Restart` describes the state, closes the game, starts it
 * again from the server and compares. The game's clock leads, and `SetClock` makes the server's
 * clock follow it.
 */
using System.Globalization;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>
/// Random sequences of what a player does, while the server comes and goes. If one fails, its number and steps are printed. The environment
/// variable STORIES sets how many there are (bench/stories.sh).
/// </summary>
public sealed class StoryTests : IDisposable
{
    const int Steps = 40;

    /// <summary>
    /// Each story has a subfolder named after its number. A story is disposed at the end of its
    /// round of the loop, so its files are closed before the folder is deleted.
    /// </summary>
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    /// <summary>
    /// Steps are drawn by their position here, so adding, removing or moving one changes what every
    /// numbered story does.
    /// </summary>
    enum Step
    {
        Win, Lose, StartBox, OpenBox, OpenFreeBox, LeaveBox, Upgrade, ChangeDeck, BuyBall, BuyInStore, ClaimQuest, ClaimDay, ClaimStreak,
        ReviveStreak, PassMinutes, PassHours, ServerGoes, ServerComes, GameRestarts
    }

    /// <summary>
    /// Without the variable, or if it isn't a whole number, there are five stories.
    /// </summary>
    static int Stories =>
        int.TryParse(Environment.GetEnvironmentVariable("STORIES"), CultureInfo.InvariantCulture, out var count) ? count : 5;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Game_and_server_agree_after_random_actions_while_the_server_comes_and_goes()
    {
        // Failures are collected, so that one failing story doesn't hide the others.
        List<string> failures = [];
        for (var number = 1; number <= Stories; number++)
        {
            // The number is the seed, so a story that failed has the same steps when it is run
            // again.
            var random = new Random(number);
            // The list must be made at once. The steps are read again for the message of a
            // failure, and a lazy query would then draw new ones.
            var steps = Enumerable.Range(0, Steps)
                .Select(_ => (Step: random.GetItems(Enum.GetValues<Step>(), 1)[0], Roll: random.Next(1000))).ToList();
            using var story = new Story(Path.Combine(_folder, $"{number}"));
            var told = 0;
            try
            {
                foreach (var (step, roll) in steps)
                {
                    // Counted before the step runs, so that the step that fails is the last one in
                    // the message.
                    told++;
                    story.Tell(step, roll);
                }
                // Ends each story with a comparison, even if no restart was drawn or the
                // connection is still closed.
                story.Tell(Step.GameRestarts, 0);
            }
            catch (Exception error)
            {
                failures.Add(
                    $"Story {number}: {string.Join(", ", steps.Take(told).Select(static step => $"{step.Step} {step.Roll}"))}\n{error.Message}");
            }
        }
        Assert.True(failures is [], string.Join("\n\n", failures));
    }

    sealed class Story : IDisposable
    {
        readonly string _folder;
        readonly RewardBoxesTests.SetClock _clock = new();
        /// <summary>
        /// Runs for the whole story. Only the gate comes between it and the game.
        /// </summary>
        readonly GameServer _server;
        readonly Gate _gate;
        /// <summary>
        /// Replaced by each restart. The properties below look it up each time, so they don't hold
        /// on to parts of a closed game.
        /// </summary>
        TestGame _game;

        public Story(string folder)
        {
            _folder = folder;
            _server = GameServer.Start(new()
            {
                Data = Path.Combine(folder, "server", "players.db"), Content = HostOptions.Headless.ContentFolder,
                Clock = _clock, SkipsLessons = true,
            });
            _gate = new(_server.Address);
            _game = Begin();
        }

        GameSessionManager Session => _game.Session;

        RewardBoxes Boxes => _game.Root.rewardBoxes;

        WinStreakManager Streak => _game.Root.winStreak;

        RVQuestDataManager Quests => _game.Root.quests;

        StoreManager Store => _game.Root.Managers!.storeManager;

        public void Dispose()
        {
            // The game goes first, as it still uses the gate and the server while it closes.
            _game.Dispose();
            _gate.Dispose();
            _server.Dispose();
        }

        /// <summary>
        /// The roll selects among the things that a step could act on. If a step's condition isn't
        /// met, no case applies and only time passes, so a story can't fail because an impossible
        /// step was drawn.
        /// </summary>
        public void Tell(Step step, int roll)
        {
            switch (step)
            {
                // The condition applies to both outcomes: the player must be able to pay for the
                // match.
                case Step.Win or Step.Lose when Session.HudInfo.coins >= _game.Root.rgVDDataHolder.itemListInfo[0].Cost[0].Coins:
                    RewardBoxesTests.Play(_game, _clock, hasWon: step == Step.Win);
                    break;
                case Step.StartBox when Pick(Session.RewardBoxes.regular, roll) is { } box:
                    Boxes.StartBox(box);
                    break;
                // The box won in the last match is a candidate too, if there is one. As the price
                // has been checked, opening must succeed at once, even without a connection.
                case Step.OpenBox
                    when Pick([.. Session.RewardBoxes.regular, .. Boxes.MatchBox is { } won ? [won] : (BoxesSessionInfo[])[]],
                        roll) is { } box
                        && Boxes.GetPrice(box) <= Session.HudInfo.cash:
                    Assert.True(Boxes.OpenBox(box, static _ => { }));
                    break;
                case Step.OpenFreeBox when Pick([.. Boxes.FreeBoxes], roll) is { } box:
                    Boxes.OpenBox(box, static _ => { });
                    break;
                // This is called whether or not there is such a box, so giving up nothing must be
                // harmless.
                case Step.LeaveBox:
                    Boxes.GiveUpMatchBox();
                    break;
                case Step.Upgrade
                    when Pick(Session.SessionCardDetails.FindAll(card => Session.IsCardReadyToUpgrade(card.card_id)), roll) is { } card:
                    _game.Root.CardUpgrades.UpgradeCard(card.card_id, static _ => { });
                    break;
                // One roll selects both the card and the deck. The card goes into the first open
                // slot, so a deck must have at least one.
                case Step.ChangeDeck when Pick(Session.SessionCardDetails, roll) is { } card:
                    var decks = _game.Root.Managers!.deckManager;
                    var deck = Pick(decks.GetDeckDatas, roll)!;
                    decks.Put(card.card_id, deck, deck.slotsData.First(decks.IsOpen));
                    break;
                case Step.BuyBall:
                    BuyBall(roll);
                    break;
                // Balls are left out, as they have a step of their own. The conditions leave only
                // tiles that the player can buy now, so the purchase must succeed once the
                // connection is open.
                case Step.BuyInStore when Pick([.. Store.GetRows().SelectMany(static row => row.Tiles).Where(static tile =>
                    tile is { IsTooDear: false, IsSoldOut: false, NeedsVideo: false, Category: not VDConstants.BALLS_CATEORY })],
                    roll) is { } tile:
                    Arrive();
                    Assert.True(StoreManagerTests.Buy(_game, tile));
                    break;
                case Step.ClaimQuest
                    when Pick([.. Quests.GetLocalUserQuests().Where(static quest => quest.IsReadyToClaim)], roll) is { } quest:
                    Arrive();
                    // The claim waits for the server's answer, which is why the connection is
                    // opened first.
                    Assert.True(_game.Ask<bool>(answered => Quests.Claim(quest, answered)));
                    break;
                case Step.ClaimDay when _game.Root.Calendar.Today.CanClaim:
                    Arrive();
                    Assert.True(_game.Ask<bool>(answered => _game.Root.Calendar.Claim(isDoubled: false, answered)));
                    break;
                case Step.ClaimStreak when Streak.Prize is not null:
                    Arrive();
                    Assert.True(_game.Ask<bool>(Streak.Claim));
                    break;
                case Step.ReviveStreak when Streak.Progress.CanRevive && Streak.GetReviveCost() <= Session.HudInfo.cash:
                    Arrive();
                    // An even roll revives the streak with areKept set, an odd one without.
                    Assert.True(_game.Ask<bool>(answered => Streak.Revive(areKept: roll % 2 == 0, answered)));
                    break;
                // The roll counts seconds or minutes. A roll of 90 passes 90 seconds or an hour
                // and a half, and the longest pause is 999 minutes. Only the game's clock is moved
                // here; the server's follows after the frames below.
                case Step.PassMinutes or Step.PassHours:
                    _game.Root.serverTimer.ServerStartTimeInMilliSec =
                        _game.Root.serverTimer.ServerTimeStampInMilliSec + roll * (step == Step.PassHours ? 60_000L : 1000);
                    break;
                case Step.ServerGoes:
                    // From here on, changes wait in the outbox until a step calls Arrive.
                    _gate.ClosesBefore = "HTTP";
                    break;
                case Step.ServerComes:
                    Arrive();
                    break;
                case Step.GameRestarts:
                    Restart();
                    break;
            }
            // A quarter of a second of the game's time. The short sleeps let other threads deal
            // with requests and answers.
            for (var frame = 0; frame < 5; frame++)
            {
                _game.Host.Frame(0.05f);
                Thread.Sleep(1);
            }
            SetClock();
            // Checked after every step, so that a disagreement is reported at the step where it
            // shows.
            Assert.DoesNotContain(_game.ShownAlerts, static alert => alert.AnalyticsId == RVConstants.Alert_GameStateMismatched);
        }

        /// <summary>
        /// The roll wraps around: 17 among 5 things gives the one at index 2. Without things the
        /// result is null, which makes the conditions in Tell fail.
        /// </summary>
        static T? Pick<T>(IReadOnlyList<T> things, int roll) where T : class => things is [] ? null : things[roll % things.Count];

        /// <summary>Buys a ball, which requires the server.</summary>
        void BuyBall(int roll)
        {
            // Pairs each ball with each of its offers, and keeps those for unlocked balls that the
            // player can pay for in the offer's own currency.
            var offers = _game.Root.rgVDDataHolder.ballsManager.GetBallsList()
                .SelectMany(static ball => ball.PurchaseCostBallAvailable, static (ball, offer) => (ball, offer))
                .Where(it => Session.IsBallUnlocked(it.ball.BallID)
                    && BallPurchases.GetCost(_game.Root, it.ball,
                        it.offer) <= (it.offer.costType == SG_COST_TYPE.CASH ? Session.HudInfo.cash : Session.HudInfo.coins)).ToList();
            if (offers is []) return;
            var (ball, offer) = offers[roll % offers.Count];
            bool? isBought = null;
            var price = BallPurchases.GetCost(_game.Root, ball, offer);
            // The purchase starts before the connection is opened, so with a closed gate it has to
            // last until the server is back.
            BallPurchases.PurchaseBallCount(_game.Root, ball, offer, price, answer => isBought = answer);
            Arrive();
            // Null means that there is no answer yet. A refusal ends the wait as well.
            _game.RunUntil(() => isBought is not null);
        }

        /// <summary>Opens the connection to the server, and waits until all changes have reached it.</summary>
        void Arrive()
        {
            // The gate must be open before the outbox tries again, or that attempt would fail too.
            _gate.Open();
            _game.Root.Outbox.TryAgain();
            _game.RunUntil(() =>
            {
                // The game's time goes on while it waits, and the server's clock would fall behind
                // if it weren't moved along.
                SetClock();
                return _game.Root.Outbox.Waiting.Count == 0;
            });
        }

        void Restart()
        {
            // This creates the deals of a new day, if one has begun.
            Store.GetRows();
            Arrive();
            Assert.True(_game.Ask<bool>(_game.Root.serverGameState.DownloadSpecialBoxesInfo));
            // Once a second, the server replaces the quests that have ended. Ask until it has done so.
            do Assert.True(_game.Ask<bool>(_game.Root.serverGameState.RefreshPart<QuestsInfo>));
            while (Quests.GetEndTimerForQuest() == 0 || Quests.GetLocalUserQuests().Any(Quests.IsOver));
            // These parts are read afresh, so that the description below has what the server knows
            // now, as the restarted game will.
            var server = _game.Root.serverGameState;
            foreach (var read in (Action<Action<bool>>[])[server.RefreshPart<CalendarInfo>, server.RefreshPart<SpecialStats>,
                server.RefreshPart<OwedInfo>])
                Assert.True(_game.Ask(read));
            // Sends what may have come up since the first time, so that nothing is waiting when
            // the game closes.
            Arrive();
            var known = Describe();
            _game.Dispose();
            _game = Begin();
            Assert.Equal(known, Describe());
        }

        /// <summary>
        /// Whatever is added here is compared across restarts. It must not depend on the passing of
        /// time, as the two descriptions are made at different moments.
        /// </summary>
        string Describe() => string.Join('\n', [
            RewardBoxesTests.Describe(_game),
            .. Quests.GetLocalUserQuests()
                .Select(static quest => $"{quest.quest_id} {quest.progress}/{quest.goal} {quest.claim_status} {quest.end_time}"),
            .. _game.Root.offers.Daily.dailyrewards.Select(static deal => $"{deal}"),
            .. Store.GetBundles().Select(static bundle => $"{bundle.Code} {bundle.End}"),
            $"{Boxes.BoxWithoutSlot?.box_type} {Session.UserProfile.stats} {Streak.Wins} {Streak.IsOver} {Streak.Progress.main_win_streak_claim_index} {Streak.GetReviveCost()}",
            $"{_game.Root.Calendar.Today}",
            .. _game.Root.Managers!.deckManager.GetDeckDatas.Select(static deck =>
                string.Join(',', deck.slotsData.Select(static slot => slot.cardId))),
        ]);

        /// <summary>Sets the server's clock to the time of the game.</summary>
        void SetClock() => _clock.Now = DateTimeOffset.FromUnixTimeMilliseconds(_game.Root.serverTimer.ServerTimeStampInMilliSec);

        /// <summary>
        /// Needs an open gate, since it waits until the launch is completed. Both addresses lead
        /// through the gate, so closing it cuts off all that the game asks of them. The folder
        /// stays the same, so a restarted game finds its earlier files.
        /// </summary>
        TestGame Begin()
        {
            var game = new TestGame(
                new(_gate.Address, _server.GameStateAddress.Replace(_server.Address, _gate.Address, StringComparison.Ordinal),
                    _server.SigningKey), Path.Combine(_folder, "game"));
            game.Root.InitVDOperations();
            game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
            // Without this, a new game would lose the minutes and hours that have passed in the
            // story.
            game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
            return game;
        }
    }
}
