namespace Rimvale.Game;

/// <summary>
/// The screen of an event against other players: a lantern for each win, and the prizes for them. Losses cost nothing, and the player pays
/// only once, to join.
/// </summary>
public sealed class EventDuelsScreen(RGStreak streak, string scenery) : CourtPanel(scenery)
{
    const float ChangeSeconds = 0.8f;

    Chip _gems = null!;
    Label _endsIn = null!;
    StreakDisplay _way = null!;
    EntryButton _play = null!;

    /// <summary>
    /// The number of wins before the match from which the player returns, or null if they come from somewhere else. If there is a new win,
    /// an animation lights its lantern.
    /// </summary>
    public int? WinsBefore { get; init; }

    public override string panelName => "EventDuelsScreen";

    protected override IEnumerable<string> Art => StreakDisplay.Art;

    SpecialEventsManager Events => game.specialEventsManager!;

    UserProfile Profile => game.gameSessionManager.UserProfile;

    bool HasJoined => Events.HasJoined(streak);

    protected override void OnCreated()
    {
        base.OnCreated();
        AddHeading(Wording.Plain(streak.titleText ?? ""), SpecialEventStartScreen.WriteRules(streak));
        _gems = AddChip("icons/gem", 180, 320);
        _endsIn = this.Words("event_ends_in", TextStyles.TextOnDark with { Size = 28 }).Sized(240, 40).AtTopRight(304, 44);
        _endsIn.Align = Align.End;
        AddWay(WinsBefore);
        _way.Arrive();
        AddFaces();
        _play = AddEntry(PlayButtonPressed);
        Listen(game.gameSessionManager.onHudValuesChanged, Show);
        Show();
        AddClock(streak.endUTCTimeStamp);
    }

    /// <param name="before">The number of wins from which an animation begins, or null for none.</param>
    void AddWay(int? before)
    {
        var won = HasJoined ? (int)Math.Min(Profile.stats.total_events_won, streak.streakLength) : 0;
        _way = this.Part("Way").Object.Add(new StreakDisplay(game, streak, won));
        for (var i = 0; i < streak.mileStones.Count; i++)
        {
            var (place, prize) = (i, streak.mileStones[i]);
            if (Profile.CanClaim(streak, prize)) _way.OfferClaim(place, answered => Events.Claim(streak.code!, place, answered));
            else if (HasJoined && Profile.stats.total_events_won >= prize.milestoneNumber) _way.HidePrize(place);
        }
        Listen(_way.Claimed, OnClaimed);
        _way.UpdateCurrentStreak(before ?? won, isAnimated: false);
        if (before is null) Tell();
        else After(ChangeSeconds, Tell);

        void Tell()
        {
            if (won > before) _way.Light(won);
            if (won > 0) _way.AddCaption(won, new("event_wins", Parameter: won));
        }
    }

    void AddFaces()
    {
        Put("results/face-own", 928, 952);
        var own = this.Part("Face").Object.Add(new PlayerFace(game, 104));
        own.Object.Position = Place(928, 952);
        own.ShowOwn();
        var versus = this.Words(Wording.Plain("VS"), TextStyles.Heading with { Size = 52 }).Sized(100, 70);
        versus.Object.Position = Place(1048, 952);
        Put("results/face-opponent", 1168, 952);
        var somebody = this.Words(Wording.Plain("?"), TextStyles.Heading with { Size = 84 }).Sized(90, 100);
        somebody.Object.Position = Place(1166, 952);
    }

    void OnClaimed()
    {
        // Claiming the last prize ends the event for the player. They can join it again, so show it without any wins.
        if (!HasJoined)
        {
            // The button to play covers the lower part of the booth.
            var order = _way.Object.Order;
            _way.Object.Destroy();
            AddWay(before: null);
            _way.Object.Order = order;
        }
        Show();
    }

    void Show()
    {
        var gems = game.gameSessionManager.HudInfo.cash;
        _gems.Text = Utilities.GetCoinsAndCashWithUSFormat(gems);
        (_gems.Object.IsOn, _endsIn.Object.IsOn) = (!HasJoined, HasJoined);
        if (HasJoined) _play.Write("play", null, 0);
        else _play.Write("event_join", streak.cost > 0 ? "icons/gem" : null, streak.cost, gems >= streak.cost);
        _play.Enable(!_way.HasClaims);
    }

    void PlayButtonPressed()
    {
        if (HasJoined) Events.FindOpponent(streak);
        else if (game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, streak.cost))
            Events.Join(streak, OnceWhileAlive<bool>(_ => Show()));
    }
}
