using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The results of a special event match: the lit lanterns, and the prizes to claim. After that, the player can play again or go home.
/// </summary>
/// <param name="steps">The number of lit lanterns.</param>
public sealed class SpecialEventGameOverScene(RGStreak streak, string scenery, int steps) : CourtPanel(scenery)
{
    Label _title = null!;
    TextLocalizer _line = null!;
    Chip _gems = null!;
    EntryButton _again = null!;
    Button _home = null!;
    StreakDisplay _way = null!;
    bool _isServerAway;

    public override string panelName => "SpecialEventGameOverScene";

    protected override IEnumerable<string> Art => StreakDisplay.Art;

    // The player must claim all prizes before leaving. If the server can't be reached, they can leave, and get another chance on the home
    // screen.
    protected override bool ClosesWithBack => !HasPrizes || _isServerAway;

    /// <summary>Whether the player hasn't claimed all prizes yet. Each is offered when its lantern is lit, so not all at once.</summary>
    bool HasPrizes => Enumerable.Range(0, streak.mileStones.Count).Any(CanClaim);

    protected override void OnCreated()
    {
        base.OnCreated();
        _title = this.Words("event_none_lit", TextStyles.Heading with { Size = 96 }).Sized(1080, 116).AtTopLeft(56, 20);
        _title.Align = Align.Start;
        var line = this.Words("event_over", TextStyles.TextOnDark with { Size = 32, Weight = FontWeight.SemiBold })
            .Sized(1080, 44).AtTopLeft(60, 138);
        line.Align = Align.Start;
        _line = line.Object.Get<TextLocalizer>();
        _gems = AddChip("icons/gem", 180, 56);
        _way = this.Part("Way").Object.Add(new StreakDisplay(game, streak, steps));
        for (var place = 0; place < streak.mileStones.Count; place++)
            if (IsReached(place) && !CanClaim(place))
                _way.HidePrize(place);
        Listen(_way.Claimed, Show);
        _way.UpdateCurrentStreak(steps, isAnimated: true, OnLit);
        if (IsAfterMatch) Run(ResultsMusic.Play(SoundManager.Of(Host), hasWon: steps > 0));

        _again = AddEntry(ReplayButtonPressed);
        var home = this.Part("Home", 168, 136);
        home.Picture("kit/shadow").Filling(top: 8, bottom: -8).Alpha = 0.3f;
        _home = home.SecondaryButton("menu_home", OnClose).Filling();
        var face = _home.Face!.Get<Area>();
        face.Picture("home/menu-home").Sized(72, 66).At(0, 18);
        face.Object.FindBelow<Label>()!.Filling(10, 84, 10, 12).Style = TextStyles.TextOnDark with { Size = 28, Weight = FontWeight.Bold };
        Listen(game.gameSessionManager.onHudValuesChanged, Show);
        Show();
        Run(Follow());
    }

    /// <summary>
    /// Updates the screen every second: after the event's end, the player can't play again, but sees when the next event begins.
    /// </summary>
    IEnumerator<Wait> Follow()
    {
        while (true)
        {
            yield return Wait.RealSeconds(1);
            Show();
        }
    }

    void Claim(int place, Action<bool> answered) => game.specialEventsManager!.Claim(streak.code!, place, OnceWhileAlive<bool>(isTaken =>
    {
        _isServerAway = !isTaken;
        answered(isTaken);
        Show();
    }));

    bool IsReached(int place) => streak.mileStones[place].milestoneNumber <= steps;

    bool CanClaim(int place) => IsReached(place) && game.events.Run.CanTake(place);

    /// <summary>Called when a lantern is lit. Updates the title, and offers the lantern's prize.</summary>
    void OnLit(int step)
    {
        _title.Object.Get<TextLocalizer>().Wording = new("event_lit", Parameter: step.ToString(CultureInfo.CurrentCulture));
        var place = streak.mileStones.FindIndex(prize => prize.milestoneNumber == step);
        if (place >= 0 && CanClaim(place)) _way.OfferClaim(place, answered => Claim(place, answered));
    }

    Wording DescribeNext(bool isOpen)
    {
        if (!isOpen) return DescribeNextEvent();
        if (steps >= streak.streakLength) return "event_all_lit";
        return streak.mileStones.Find(prize => prize.milestoneNumber > steps) is { } next
            ? new("event_more_for",
                Parameter: new object[] { next.milestoneNumber - steps, game.CommonBoxTextureManager.GetRewardBoxName(next.boxId ?? "") })
            : Wording.Plain("");
    }

    Wording DescribeNextEvent() =>
        game.specialEventsManager!.Next is not { } next ? "event_over"
        : next.startUTCTimeStamp - game.serverTimer.ServerTimeStamp is > 0 and var wait
            ? new Wording("event_over_next", Parameter: new object[] { next.titleText ?? "", game.timerManager.DisplayTimer(wait) })
        : new Wording("event_over_now", Parameter: next.titleText);

    void Show()
    {
        var (gems, fee) = (game.gameSessionManager.HudInfo.cash, game.specialEventsManager!.GetFee(streak));
        var isOpen = game.specialEventsManager!.RunningEvents.Contains(streak);
        _gems.Text = Utilities.GetCoinsAndCashWithUSFormat(gems);
        _line.Wording = DescribeNext(isOpen);
        _again.Object.Parent!.IsOn = isOpen;
        _home.Object.Parent!.Position = isOpen ? Place(1180, 956) : EntryPlace;
        _again.Write("event_again", fee > 0 ? "icons/gem" : null, fee, gems >= fee);
        _again.Enable(!HasPrizes);
        _home.IsEnabled = ClosesWithBack;
    }

    void ReplayButtonPressed()
    {
        var fee = game.specialEventsManager!.GetFee(streak);
        var missing = fee - game.gameSessionManager.HudInfo.cash;
        if (missing <= 0)
        {
            game.specialEventsManager.OpenSpecialEvent(streak.code!, static _ => { });
            return;
        }
        if (game.serverGameState.WaitForPurchase(SG_COST_TYPE.CASH, fee)) return;
        game.CreateAlert(new(new("event_missing_gems", Parameter: missing.ToString(CultureInfo.CurrentCulture)),
            [RVConstants.No, RVConstants.Yes], OnceWhileAlive<string>(answer =>
            {
                if (answer == RVConstants.Yes) game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, fee);
            })));
    }
}
