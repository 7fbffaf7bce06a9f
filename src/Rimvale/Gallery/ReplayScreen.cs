/*
 * Plays a whole match in a headless host and then shows its log in the visible game scene. Open
 * takes the configuration from SamplePlayer, and Play runs a second host until the match has ended
 * and hands back the log. Both hosts get the same Adapter, so both work with the same master
 * values and cards. Pose then waits for the scene and runs the replay at six times the speed until
 * SecondsLeft is reached.
 */
using Rimvale.Match;
using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale;

/// <summary>The replay of a match at the harbour. A simulated player plays that match first, in a host without a window.</summary>
static class ReplayScreen
{
    const float Duration = 60;
    const float SecondsLeft = 31;
    /// <summary>
    /// Play first tries a card at play time 12, then at 24, 36 and 48. The next time moves on even
    /// if no card in the hand can be pressed, so a missed turn isn't made up.
    /// </summary>
    const float BetweenCards = 12;

    /// <summary>
    /// Both sides hold these cards: Play copies them to the opponent, and Adapter gives them to the
    /// local player.
    /// </summary>
    static readonly CARD_TYPE[] Deck =
        [CARD_TYPE.FREEZER, CARD_TYPE.ON_FIRE, CARD_TYPE.SAME_SPOT, CARD_TYPE.BRICK_WALL, CARD_TYPE.UFO, CARD_TYPE.MAGNET];

    public static void Open(Host host)
    {
        var configuration = SamplePlayer.Open(host).rgVDDataHolder;
        var parameters = new GameStartParameters().InitForReplay(Play(configuration));
        GameScene.Register(host, () => new Adapter(parameters, configuration));
        host.Scenes.Persistent.Root.Add("Pose").Add(new Pose { Load = host.Scenes.Load(GameScene.Name) });
    }

    static MultiplayerMatchLog Play(RG_VDDataHolder configuration)
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless with { Seed = 7 }));
        var parameters = new GameStartParameters().InitForTesting();
        (parameters.localPlayerName, parameters.enemyPlayerName, parameters.gameDuration) = ("Mila", "Otto", Duration);
        // Count is read before Add runs, so a list that starts empty gets the unique IDs 1 to 6.
        foreach (var kind in Deck)
            parameters.enemyPlayerCardDatas.Add(CardDataUtils.GetMultiplayerCardData(Find(configuration, kind), upgradeIndex: 0,
                uniqueCardID: parameters.enemyPlayerCardDatas.Count + 1));
        var court = configuration.coursInfo.First(static court => court.assetBundleName == "harbour");
        parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
        GameScene.Register(host, () => new Adapter(parameters, configuration));
        host.RunUntil(host.Scenes.Load(GameScene.Name));
        var match = host.Find<GameManager>()!;
        var player = new SimulatedPlayer(match, Skill.Ordinary, new(7));
        var nextCard = BetweenCards;
        // The condition also does the work: each check lets the simulated player act before it
        // looks for the end.
        host.RunUntil(
            () =>
            {
                player.Play();
                if (match.gsm.playerInputEnabled && match.gsm.GetPlayTime() >= nextCard)
                {
                    nextCard += BetweenCards;
                    match.Own.Hand.Cards.FirstOrDefault(static card => card.IsPressable())?.LocalActivate();
                }
                return match.gsm.DidGameEnd();
            },
            atMost: 300);
        // The way through JSON builds a new log, apart from the match of this host, which is
        // disposed on return.
        return MultiplayerMatchLog.FromJson(match.matchLog!.ToJson());
    }

    static CardModel Find(RG_VDDataHolder configuration, CARD_TYPE kind) => configuration.cardModelInfo.First(card => card.type == kind);

    sealed class Adapter(GameStartParameters parameters, RG_VDDataHolder configuration)
        : DummyMetaGameAdapter(parameters, () => configuration)
    {
        public override RGMasterValues GetMasterValues() => configuration.RGMasterValues;

        public override List<CardModel> GetLocalPlayerSelectedCardModels() => [.. Deck.Select(kind => Find(configuration, kind))];
    }

    sealed class Pose : Component
    {
        public required SceneLoad Load { get; init; }

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(Load);
            var state = Host.Find<GameManager>()!.gsm;
            // The time left counts only once the game has begun. A match that ends also ends the
            // wait, and the clock then gets its old scale back.
            using (Clock.Scale.Multiply(6))
                yield return Wait.Until(() => state.DidGameEnd() || state.didBeginGame && state.GetTimeLeft() <= SecondsLeft);
        }
    }
}
