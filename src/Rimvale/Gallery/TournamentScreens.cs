using Rimvale.Rules;

namespace Rimvale;

/// <summary>The tournament, usually on its second day and with the player ranked 12th.</summary>
static class TournamentScreens
{
    const long Hour = 3600;

    static readonly string[] Others =
    [
        "Gruff", "Ida", "Tuva", "Bram", "Otto", "Noor", "Kofi", "Wren", "Pim", "Nils", "Rusk", "Mila", "Tomo", "Bruno",
        "Alva", "Hugo", "Juno", "Lumi",
    ];

    public static void Open(Host host, bool showsPrizes = false, Action<TournamentInfo>? change = null) =>
        PlayScreens.Open(host, (game, _) =>
        {
            Begin(game, day: 1);
            Enroll(game, 1);
            game.Tournament.Info.playCount = 4;
            change?.Invoke(game.Tournament.Info);
            var opening = TournamentNavigator.Enter(game);
            if (showsPrizes) game.Run(TurnToPrizes());

            IEnumerator<Wait> TurnToPrizes()
            {
                yield return Wait.For(opening);
                var tabs = new List<Toggle>();
                host.Find<PlayerTournamentsViewController>()!.Object.CollectBelow(tabs);
                tabs[1].IsChecked = true;
            }
        });

    public static void OpenPoster(Host host) => PlayScreens.Open(host, static (game, flow) =>
    {
        Begin(game, day: 1);
        flow.OnClickPlay();
    });

    /// <summary>Opens another player's score card during the tournament's last round, at the weekend.</summary>
    public static void OpenScores(Host host) => PlayScreens.Open(host, static (game, _) =>
    {
        Begin(game, TournamentTimers.WeekendRound);
        Enroll(game, TournamentTimers.WeekendRound);
        game.Tournament.Info.playCount = 8;
        TournamentNavigator.Enter(game);
        game.OpenPanel(new ScoreCard(new(1, "", "Gruff", 8, 18, 7)));
    });

    public static void OpenOffline(Host host) => PlayScreens.Open(host, static (game, _) =>
    {
        Begin(game, day: 1);
        Enroll(game, 1);
        game.Tournament.Api = new(game);
        TournamentNavigator.Enter(game);
    });

    public static void OpenEnd(Host host) => PlayScreens.Open(host, static (game, _) =>
    {
        Begin(game, day: TournamentTimers.WeekendRound + 1);
        Enroll(game, TournamentTimers.WeekendRound);
        game.Tournament.Info.rank = 12;
        TournamentNavigator.Enter(game);
    });

    /// <param name="hoursLater">The hours since the tournament's first evening.</param>
    public static void OpenJoin(Host host, int page, double hoursLater = 0) => PlayScreens.Open(host, (game, flow) =>
    {
        Begin(game, day: 0);
        game.serverTimer.ServerStartTimeInMilliSec += (long)(hoursLater * Hour * 1000);
        flow.Open(new TournamentRoundPanel(page));
    });

    /// <summary>Opens the tournament for a player who didn't join in time and can only watch.</summary>
    public static void OpenToLookOn(Host host, int day) => PlayScreens.Open(host, (game, _) =>
    {
        Begin(game, day);
        TournamentNavigator.Enter(game);
    });

    static void Enroll(MainGameHandler game, int round) => game.Tournament.Info.Join(game.Tournament.Timers.Start, round, "4");

    /// <summary>
    /// Moves the rounds so that the one with this number, counted from 0, ends in 5 hours and 13 minutes. With 5, all rounds have ended.
    /// </summary>
    static void Begin(MainGameHandler game, int day)
    {
        var end = game.serverTimer.ServerTimeStamp + 5 * Hour + 13 * 60;
        // As in the configuration, each round ends 15 minutes before the next one starts. The last two rounds take two days each.
        const long Day = 24 * Hour - 900;
        var start = end - Day - new[] { 0, 24, 48, 96, 144, 168 }[day] * Hour;
        game.rgVDDataHolder.tournamentStreak!.TournamentRounds = new()
        {
            qr1_st = start, qr1_et = start + Day, qr2_st = start + 24 * Hour, qr2_et = start + 24 * Hour + Day, qr3_st = start + 48 * Hour,
            qr3_et = start + 48 * Hour + Day, or_st = start + 72 * Hour, or_et = start + 96 * Hour + Day, fr_st = start + 120 * Hour,
            fr_et = start + 144 * Hour + Day,
        };
        game.Tournament.Api = new Standings(game);
    }

    sealed class Standings(MainGameHandler game) : TournamentApiHandler(game)
    {
        readonly string _player = game.gameSessionManager.UserID;
        readonly TournamentManager _cup = game.Tournament;

        public override void GetLeaderboardData(Component asker, Action<TournamentUsers?> answer) => asker.After(0.3f, () => answer(new(
        [
            .. Others.Where(name => name != "Mila" || !_cup.IsLookingOn).Select((name, place) => new TournamentUser(
                place + 1, name == "Mila" ? _player : name, name, 8 - place / 2, 9 - place / 3, place == 11 ? 1 : 1 + place % 3)),
        ], _cup.IsLookingOn ? 0 : 12)));

        public override void FetchScoreCardInfo(Component asker, string userName, Action<List<int>?> answer) =>
            asker.After(0.3f, () => answer(
                [23, 18, 25, 21, 26, 22, 30, 21, 27, 23, 22, 25, 19, 24, 21, 28, 23, 26, 21, 25, 22, 17, 24, 23, 26]));
    }
}
