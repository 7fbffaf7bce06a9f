namespace Rimvale.Game;

/// <summary>A special event before its match: its rules, its prizes, and the fee on Play.</summary>
public sealed class SpecialEventStartScreen(RGStreak streak, string scenery) : CourtPanel(scenery)
{
    readonly string _scenery = scenery;
    Chip _gems = null!;
    Chip _clock = null!;
    EntryButton _play = null!;

    public override string panelName => "SpecialEventStartScreen";

    protected override IEnumerable<string> Art => StreakDisplay.Art;

    protected override void OnCreated()
    {
        base.OnCreated();
        AddHeading(Wording.Plain(streak.titleText ?? ""), WriteRules(streak));
        _gems = AddChip("icons/gem", 180, 320);
        _clock = AddChip("icons/clock", 224, 56);
        var way = this.Part("Way").Object.Add(new StreakDisplay(game, streak, _scenery));
        way.Arrive();
        _play = EntryButton.Build(this, PlayButtonPressed);
        _play.Object.Parent!.Position = Place(1576, 956);
        Main = _play.Button;
        Listen(game.gameSessionManager.onHudValuesChanged, Show);
        Show();
        Run(Follow());
    }

    /// <summary>A line for each sentence.</summary>
    internal static string WriteRules(RGStreak streak) => string.Join(
        '\n', (streak.ruleTexts ?? []).Select(static rule => rule.Trim()).Where(static rule => rule is not "").Select(static rule => rule[^1] is '!' or '?' ? rule : rule + "."));

    void Show()
    {
        var (gems, fee) = (game.gameSessionManager.HudInfo.cash, game.specialEventsManager!.GetFee(streak));
        _gems.Text = Utilities.GetCoinsAndCashWithUSFormat(gems);
        _play.Write("play", fee > 0 ? "icons/gem" : null, fee, gems >= fee);
    }

    void PlayButtonPressed()
    {
        if (game.gameSessionManager.isCashAvailable($"{game.specialEventsManager!.GetFee(streak)}")) game.specialEventsManager.OpenSpecialEvent(streak.code!, static _ => { });
    }

    IEnumerator<Wait> Follow()
    {
        while (game.specialEventsManager!.GetTimeLeft(streak) is > 0 and var left)
        {
            _clock.Text = TimerManager.DisplayTimer(left);
            yield return Wait.RealSeconds(1);
        }
        OnClose();
    }
}
