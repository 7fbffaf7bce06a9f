using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;
using Rimvale.Rules.Cards;

namespace Rimvale;

/// <summary>
/// One card at work, again and again, in a match that doesn't end: "effects/magnet", or "effects/magnet@harbour" on another court. Space plays it once
/// more, O lets the other side play it, and L changes its level.
/// </summary>
static class EffectScreen
{
    const string Folder = "effects/";

    public static bool Has(string name) => name.StartsWith(Folder, StringComparison.Ordinal) && FindKind(name) is not null;

    public static void Open(Host host, string name)
    {
        var configuration = SamplePlayer.Open(host).rgVDDataHolder;
        var card = configuration.cardModelInfo.First(card => card.type == FindKind(name));
        var order = new GameStartParameters { cardsDisabled = true }.InitForTesting();
        order.gameDuration = 3600;
        (order.localPlayerName, order.localTrophies, order.enemyPlayerName, order.enemyTrophies) = ("Mila", 1236, "Otto", 1284);
        if (name.Split('@') is [_, var scenery] && configuration.coursInfo.Find(court => court.assetBundleName == scenery) is { } court)
            order.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
        GameScene.Register(host, () => new Adapter(order, configuration));
        host.Scenes.Kept.Root.Add("Effect").Add(new Player { Load = host.Scenes.Load(GameScene.Name), Card = card });
    }

    static CARD_TYPE? FindKind(string name) =>
        Enum.TryParse<CARD_TYPE>(name[Folder.Length..].Split('@')[0].Replace('-', '_'), ignoreCase: true, out var kind) ? kind : null;

    sealed class Adapter(GameStartParameters order, RG_VDDataHolder configuration) : DummyMetaGameAdapter(order, () => configuration)
    {
        public override RGMasterValues GetMasterValues() => configuration.RGMasterValues;
    }

    sealed class Player : Component
    {
        int _level;
        bool _isOpponents;
        Card? _card;

        public required SceneLoad Load { get; init; }

        public required CardModel Card { get; init; }

        protected override void OnStarted() => _isOpponents = Card.cardbehaviour == Cardbehaviour.Attack;

        protected override void OnFrame()
        {
            if (!Load.IsDone || Host.Find<GameManager>() is not { gsm.didBeginGame: true } match) return;
            if (Host.Input.WasPressed(Key.O)) _isOpponents = !_isOpponents;
            if (Host.Input.WasPressed(Key.L)) _level = (_level + 1) % Card.cardUpgradeModels.Count;
            if (_card.IfAlive() is not null && !Host.Input.WasPressed(Key.Space)) return;
            _card = match.cardSetup!.PlaySinglePlayerEventCard(Card, _level, _isOpponents);
        }
    }
}
