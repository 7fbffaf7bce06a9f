using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The tournament's screen, with the steps to the cup, the player's next match and the ranking. Players who aren't in the tournament see
/// when the next one begins.
/// </summary>
public sealed class PlayerTournamentsViewController : PlayStep
{
    /// <summary>The real seconds between two requests for results that must be known by now.</summary>
    const float ResultsPause = 5;

    /// <summary>The real seconds between two updates of the ranking.</summary>
    const float PlacesPause = 30;

    /// <summary>The seconds until the screen has finished its arrival animation.</summary>
    const float CheerAfter = 0.7f;

    /// <summary>The seconds for which the player sees that they haven't qualified, before the panel to join again opens.</summary>
    const float AskAfter = 1.2f;

    static readonly TextStyle Line = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };
    static readonly TextStyle Amount = TextStyles.Heading with { Size = 44 };
    static readonly TextStyle NextCup = Line with { Size = 30 };

    RoundDetails _rounds = null!;
    TournamentLeaderBoard _board = null!;
    Area _next = null!;
    (TournamentState State, bool IsNewDay, int Left, bool HasPrize, bool IsLookingOn, string? Winner) _shown;
    long _second;
    double _nextQuestion;
    double _nextLook;

    public override string panelName => RVConstants.TournamentPanel;

    public override Wording Heading => Wording.Plain(Tournament.Name);

    TournamentManager Tournament => game.Tournament;

    protected override void OnCreated()
    {
        _rounds = this.Part("Rounds").Object.Add(new RoundDetails(game));
        _board = this.Part("Board", 840, 840).At(484, -80).Object.Add(new TournamentLeaderBoard(game));
        _nextLook = Clock.RealNow + PlacesPause;
        Listen(Tournament.OnChanged, Show);
        Show();
    }

    protected internal override void Arrive()
    {
        _rounds.Arrive();
        if (Tournament.HasPrize) After(CheerAfter, Cheer);
    }

    protected override void OnFrame()
    {
        if (Tournament.Now is var now && now == _second) return;
        _second = now;
        if (Tournament is { State: TournamentState.NotEnrolled, IsLookingOn: false })
        {
            // The tournament is no longer shown, and the player isn't in the next one.
            OnClose();
            return;
        }
        Show();
        if (Clock.RealNow < _nextQuestion) return;
        _nextQuestion = Clock.RealNow + ResultsPause;
        Tournament.AskForResults();
        if (Clock.RealNow < _nextLook) return;
        _nextLook = Clock.RealNow + PlacesPause;
        _board.Refresh();
    }

    void Show()
    {
        _rounds.Show();
        var isNewDay = Tournament.Info.CanJoin(Tournament.Timers);
        _board.Show(Tournament.State, isNewDay, Tournament.Places);
        var state = (Tournament.State, isNewDay, Tournament.MatchesLeft, Tournament.HasPrize, Tournament.IsLookingOn,
            Tournament.AreFinalPlacesKnown ? _board.Leader : null);
        if (_next is not null && state == _shown) return;
        _shown = state;
        _next?.Object.Destroy();
        _next = this.Part("Next").At(-452, -416);
        if (_shown.State is TournamentState.Playing) AddMatch(_shown.Left);
        else if (_shown.HasPrize) AddPrize(Tournament.Info.rank);
        else if (isNewDay) _next.MainButton("tournament_join", TryAgain).Sized(904, 136).Face!.FindBelow<Label>()!.Style = PlayStyle;
        else
            AddNews(_shown.Winner is { } winner ? new("tournament_won_by", Parameter: winner) : TournamentLeaderBoard.NameOf(_shown.State));
        // Ask a player who didn't qualify on an earlier day whether they want to try again.
        if (isNewDay) After(AskAfter, TryAgain);
    }

    void AddMatch(int left)
    {
        var entry = Tournament.Class!;
        var all = entry.GetMatches(Tournament.Info.index);
        var plate = _next.Part("Match", 376, 136).At(-264, 0);
        plate.Picture("kit/shadow").Filling(0, 10, 0, -10);
        plate.Picture("kit/tile-dusk").Filling();
        plate.Text($"{Math.Min(all, all - left + 1)}/{all}", Amount).Sized(130, 60).At(-103, 20);
        plate.Words("tournament_match", Line).Sized(130, 36).At(-103, -32);
        PriceTag.Build(plate, "icons/coin", Wording.Plain(Write(entry.tournamentWinAmount)), Amount, maxWidth: 190).At(72, 20);
        plate.Words("tournament_for_a_win", Line).Sized(190, 36).At(72, -32);

        Play = _next.MainButton("play", BeginMatch).Sized(504, 136).At(200, 0);
        Play.IsEnabled = left > 0;
        Play.Face!.FindBelow<Label>()!.Style = PlayStyle;
        var bet = PriceTag.Build(Play.Face!.Get<Area>(), "icons/coin", Wording.Plain(Write(entry.tournamentBetAmount)), PlayStyle);
        Play.JoinWord(bet, gap: 32, width: 504, PlayStyle.Size);
    }

    /// <summary>Adds the player's final place, and the button that claims the prize.</summary>
    void AddPrize(int rank)
    {
        var plate = _next.Part("Place", 336, 136).At(-284, 0);
        plate.Picture("kit/shadow").Filling(0, 10, 0, -10);
        plate.Picture("kit/tile-gold").Filling();
        var hasMedal = rank <= Medal.Pictures.Length;
        if (hasMedal) plate.Picture(Medal.Pictures[rank - 1], 100, 100).At(-92, 4);
        plate.Text(rank.ToString(CultureInfo.CurrentCulture), TextStyles.Heading with { Size = 64 })
            .Sized(160, 76).At(hasMedal ? 56 : 0, 20);
        plate.Words("tournament_place", Line with { Fill = Palette.Ink }).Sized(hasMedal ? 200 : 300, 36).At(hasMedal ? 56 : 0, -36);
        _next.ConfirmButton("tournament_claim", Tournament.Claim).Sized(544, 136).At(180, 0).Face!.FindBelow<Label>()!.Style = PlayStyle;
    }

    void Cheer()
    {
        var isBest = Tournament.Info.rank <= Medal.Pictures.Length;
        SoundManager.Of(Host).playSound(isBest ? SoundId.SOUND_ID_LEVEL_WIN : SoundId.SOUND_ID_REWARDS_CLAIM);
        if (!isBest) return;
        Object.FireConfetti(-900, (55, 80), [(0, 40), (0.5f, 30)], seconds: 1);
        Object.FireConfetti(900, (100, 125), [(0, 40), (0.5f, 30)], seconds: 1);
    }

    /// <summary>
    /// Adds a text about the state of the tournament. If the player can do nothing more in this tournament, adds the time until the next
    /// one.
    /// </summary>
    void AddNews(Wording news)
    {
        _next.Picture("kit/shadow", 904, 136).At(0, -10);
        _next.Picture("kit/tile-dusk", 904, 136);
        var next = Tournament.IsLookingOn || Tournament.AreFinalPlacesKnown ? Tournament.Timers.NextStart : 0;
        var isAll = next > 0 && _shown is { State: TournamentState.NotEnrolled, Winner: null };
        if (next > 0)
            TimeLeft.Build(_next, game, next, "tournament_next_in", isAll ? TextStyles.Heading with { UpperCase = false } : NextCup)
                .At(0, isAll ? 4 : -34);
        if (!isAll) _next.Words(news, TextStyles.Heading).Sized(840, 76).At(0, next > 0 ? 20 : 4);
    }

    void TryAgain()
    {
        if (!IsHidden && !IsClosing) Flow.Open(new TournamentRoundPanel(TournamentRoundPanel.LastPage));
    }

    void BeginMatch() => Do(GoOn());

    IEnumerator<Wait> GoOn()
    {
        using var touches = game.Holds.TouchLock.Take();
        var online = game.InternetValidator.FindConnection();
        yield return Wait.RealSeconds(GoOnSeconds);
        yield return Wait.For(online);
        if (!online.Result)
        {
            touches.Dispose();
            game.AskToTryAgain(BeginMatch, asker: this);
            yield break;
        }
        if (!game.gameSessionManager.isCoinsAvailable(Tournament.Class!.tournamentBetAmount.ToString(CultureInfo.InvariantCulture)))
            yield break;
        Tournament.PrepareMatch();
        Host.Focus.Set(null);
        Flow.FindOpponent();
    }

    static string Write(long coins) => Utilities.GetCoinsAndCashWithUSFormat(coins);
}
