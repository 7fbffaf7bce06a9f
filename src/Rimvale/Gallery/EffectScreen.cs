using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale;

/// <summary>
/// A match in which a card is played again and again: "effects/magnet", or "effects/magnet@harbour" on another court. It lasts an hour, or
/// until one side has a large lead. Space plays another copy at once, O changes the side that plays it, L changes its level, and T lets a
/// simulated player throw the balls, mostly well. With "effects/attack-counter+brick-wall", the other side plays the second card two
/// seconds later. With "effects/brick-wall,ufo,windy", the same side plays all of them.
/// </summary>
static class EffectScreen
{
    const string Folder = "effects/";

    public static bool Has(string name) => name.StartsWith(Folder, StringComparison.Ordinal) && FindKinds(name, 0).Count > 0;

    public static void Open(Host host, string name)
    {
        var configuration = SamplePlayer.Open(host).rgVDDataHolder;
        var parameters = new GameStartParameters().InitForTesting();
        // Show three cards in the opponent's hand. They need so many points to unlock that the opponent never plays them.
        foreach (var card in configuration.cardModelInfo.Take(3))
            parameters.enemyPlayerCardDatas.Add(
                CardDataUtils.GetMultiplayerCardData(card, upgradeIndex: 0, uniqueCardID: -1) with { uP = int.MaxValue / 2 });
        parameters.gameDuration = 3600;
        (parameters.localPlayerName, parameters.localTrophies, parameters.enemyPlayerName, parameters.enemyTrophies) =
            ("Mila", 1236, "Otto", 1284);
        if (name.Split('@') is [_, var scenery] && configuration.coursInfo.Find(court => court.assetBundleName == scenery) is { } court)
            parameters.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
        GameScene.Register(host, () => new Adapter(parameters, configuration));
        host.Scenes.Persistent.Root.Add("Effect")
            .Add(new Player { Load = host.Scenes.Load(GameScene.Name), Cards = FindAll(0), Answers = FindAll(1) });

        List<CardModel> FindAll(int side) =>
            FindKinds(name, side).ConvertAll(kind => configuration.cardModelInfo.First(card => card.type == kind));
    }

    static List<CARD_TYPE> FindKinds(string name, int side)
    {
        var kinds = new List<CARD_TYPE>();
        foreach (var word in name[Folder.Length..].Split('@')[0].Split('+').ElementAtOrDefault(side)?.Split(',') ?? [])
            if (Enum.TryParse<CARD_TYPE>(word.Replace('-', '_'), ignoreCase: true, out var kind))
                kinds.Add(kind);
        return kinds;
    }

    sealed class Adapter(GameStartParameters parameters, RG_VDDataHolder configuration)
        : DummyMetaGameAdapter(parameters, () => configuration)
    {
        public override RGMasterValues GetMasterValues() => configuration.RGMasterValues;

        public override List<CardModel> GetLocalPlayerSelectedCardModels() => [.. configuration.cardModelInfo.Take(6)];

        /// <summary>Returns settings that never show how to throw.</summary>
        public override AimGuideConfig GetAimGuideConfig(string id) => new() { showSlingShotInstructionsEachTime = false };
    }

    sealed class Player : Component
    {
        int _level;
        bool _isOpponents;
        bool _throws;
        readonly List<Card> _played = [];
        SimulatedPlayer? _player;

        public required SceneLoad Load { get; init; }

        public required List<CardModel> Cards { get; init; }

        public required List<CardModel> Answers { get; init; }

        CardModel Card => Cards[0];

        protected override void OnStarted() => _isOpponents = Card.cardbehaviour == Cardbehaviour.Attack;

        protected override void OnFrame()
        {
            if (Host.Input.WasPressed(Key.O)) _isOpponents = !_isOpponents;
            if (Host.Input.WasPressed(Key.L)) _level = (_level + 1) % Card.cardUpgradeModels.Count;
            if (Host.Input.WasPressed(Key.T)) _throws = !_throws;
            if (!Load.IsDone || Host.Find<GameManager>() is not { gsm.didBeginGame: true } match) return;
            if (_throws) (_player ??= new(match, Skill.Expert, Random.Shared)).Play();
            _played.RemoveAll(static card => card.IfAlive() is null);
            if (_played.Count > 0 && !Host.Input.WasPressed(Key.Space)) return;
            var side = _isOpponents ? match.Opponent : match.Own;
            _played.Add(match.cardSetup!.PlaySinglePlayerEventCard(Card, _level, side));
            Log.Info($"{Card.CardName} is played.");
            for (var i = 1; i < Cards.Count; i++) PlayLater(Cards[i], i, side);
            foreach (var answer in Answers) PlayLater(answer, 2, side.Other);

            void PlayLater(CardModel card, float seconds, MatchSide by) =>
                After(seconds, () =>
                    _played.Add(match.cardSetup.PlaySinglePlayerEventCard(card, Math.Min(_level, card.cardUpgradeModels.Count - 1), by)));
        }
    }
}
