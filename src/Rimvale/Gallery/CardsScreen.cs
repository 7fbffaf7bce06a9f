using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale;

/// <summary>
/// A match at the harbour with 24 seconds to go: one of the player's cards is ready, one nearly, one was just drawn, and each side has a
/// card in play. Without the tug of war, the screen shows the start of a match instead, with cards that unlock with time.
/// </summary>
static class CardsScreen
{
    const float SecondsLeft = 24;

    /// <summary>Enough points to unlock the first and the last card in the player's hand. The last one is then played.</summary>
    const int Points = 9;

    static readonly CARD_TYPE[] Deck =
        [CARD_TYPE.FREEZER, CARD_TYPE.ON_FIRE, CARD_TYPE.AIM_EXTENDER, CARD_TYPE.SAME_SPOT, CARD_TYPE.UFO, CARD_TYPE.MAGNET];

    public static void Open(Host host, bool isTugOfWar, bool? isPlayerMissing = null)
    {
        var configuration = SamplePlayer.Open(host).rgVDDataHolder;
        var parameters = new GameStartParameters().InitForTesting();
        (parameters.localPlayerName, parameters.localTrophies, parameters.LocalPicture) = ("Mila", 1236, host.Art["portraits/mila"]);
        (parameters.enemyPlayerName, parameters.enemyTrophies) = ("Otto", 1284);
        foreach (var kind in Deck)
            parameters.enemyPlayerCardDatas.Add(CardDataUtils.GetMultiplayerCardData(Find(kind), upgradeIndex: 0, uniqueCardID: -1));
        var court = configuration.coursInfo.First(static court => court.assetBundleName == "harbour");
        parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
        GameScene.Register(host, () => new Adapter(parameters, configuration, isTugOfWar));
        host.Scenes.Persistent.Root.Add("Pose").Add(new Pose
        {
            Load = host.Scenes.Load(GameScene.Name), Attack = Find(CARD_TYPE.BRICK_WALL), IsPlayerMissing = isPlayerMissing
        });

        CardModel Find(CARD_TYPE kind) => configuration.cardModelInfo.First(card => card.type == kind);
    }

    sealed class Adapter(GameStartParameters parameters, RG_VDDataHolder configuration, bool isTugOfWar)
        : DummyMetaGameAdapter(parameters, () => configuration)
    {
        readonly RGMasterValues _values = isTugOfWar
            ? configuration.RGMasterValues
            : configuration.RGMasterValues with { bucketID = 1, isSkillUnlockCardsMode = false };

        public override RGMasterValues GetMasterValues() => _values;

        public override WagerGateWayInfo GetCurrentChallengeInfo() =>
            configuration.itemListInfo.First(static room => room.Cost is [{ Coins: > 0 }, ..]);

        public override List<CardModel> GetLocalPlayerSelectedCardModels() =>
            [.. Deck.Select(kind => configuration.cardModelInfo.First(card => card.type == kind))];
    }

    sealed class Pose : Component
    {
        public required SceneLoad Load { get; init; }

        public required CardModel Attack { get; init; }

        /// <summary>Whether the player (true) or the opponent (false) has lost the connection. Null if both are connected.</summary>
        public bool? IsPlayerMissing { get; init; }

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(Load);
            var match = Host.Find<GameManager>()!;
            var state = match.gsm;
            using (Clock.Scale.Multiply(6)) yield return Wait.Until(() => state.didBeginGame);
            yield return Wait.Until(() => state.ballState == BallState.Ready);
            if (!match.rules.useTugOfWar) yield break;
            yield return Wait.Seconds(4);
            state.gs.playTime = state.gs.gameDuration - SecondsLeft;
            match.hudManager.rightCardHolder.TakePoints(Points * match.rules.displayScoreMultiplier);
            state.PlayerScored(state.LocalPlayerState, 3, animationTime: 0);
            match.hudManager.ApplyEndOfScoreAnimations(new(3, 0));
            if (IsPlayerMissing is { } isPlayer)
            {
                // Wait until the points have flown to the cards.
                yield return Wait.Seconds(2);
                match.ballHelper.ThrowBall(match.worldSimulation.ball!, new(-7, 13));
                yield return Wait.Seconds(0.6f);
                DisposeAtEnd(Clock.Scale.Freeze());
                WaitBoard.Open(match, isPlayer ? match.Own : match.Opponent);
                yield break;
            }
            yield return Wait.Seconds(3);
            match.hudManager.rightCardHolder.Cards.Last().LocalActivate();
            yield return Wait.Seconds(1);
            match.cardSetup!.PlaySinglePlayerEventCard(Attack, upgradeIndex: 3, match.Opponent);
        }
    }
}
