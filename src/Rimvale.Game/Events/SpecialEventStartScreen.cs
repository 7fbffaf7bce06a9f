/*
 * Presents an event that the player plays alone, and starts a match of it.
 * SpecialEventsManager.MakeScreen chooses this screen only if the last match has left no prizes to
 * claim. The manager also supplies the fee, takes the payment and loads the court. WriteRules
 * serves the duels screen and the posters too, and the posters show only its first line.
 */
namespace Rimvale.Game;

/// <summary>The screen of a special event before a match: the rules, the prizes, and the Play button with the fee.</summary>
public sealed class SpecialEventStartScreen(RGStreak streak, string scenery) : CourtPanel(scenery)
{
    Chip _gems = null!;
    EntryButton _play = null!;

    public override string panelName => "SpecialEventStartScreen";

    protected override IEnumerable<string> Art => StreakDisplay.Art;

    protected override void OnCreated()
    {
        base.OnCreated();
        AddHeading(Wording.Plain(streak.titleText ?? ""), WriteRules(streak));
        _gems = AddChip("icons/gem", 180, 320);
        this.Part("Way").Object.Add(new StreakDisplay(game, streak)).Arrive();
        _play = AddEntry(PlayButtonPressed);
        // Show writes to _gems and _play, so both must exist by now. It runs again when the
        // player's gems change.
        Listen(game.gameSessionManager.onHudValuesChanged, Show);
        Show();
        AddClock(streak.endUTCTimeStamp);
    }

    /// <summary>Returns the rules of an event, with one sentence on each line.</summary>
    internal static string WriteRules(RGStreak streak) => string.Join(
        '\n',
        (streak.ruleTexts ?? []).Select(static rule => rule.Trim()).Where(static rule => rule is not "").Select(static rule =>
            rule[^1] is '!' or '?' ? rule : rule + "."));

    void Show()
    {
        var (gems, fee) = (game.gameSessionManager.HudInfo.cash, game.specialEventsManager!.GetFee(streak));
        _gems.Text = Utilities.GetCoinsAndCashWithUSFormat(gems);
        _play.Write("play", fee > 0 ? "icons/gem" : null, fee, gems >= fee);
    }

    /// <summary>
    /// The fee is read again here, as it is 0 for a match that was paid for but never began. The
    /// answer needs no handling, because OpenSpecialEvent itself loads the court or tells the
    /// player about a refusal.
    /// </summary>
    void PlayButtonPressed()
    {
        if (game.gameSessionManager.CanPayOrOpenStore(SG_COST_TYPE.CASH, game.specialEventsManager!.GetFee(streak)))
            game.specialEventsManager.OpenSpecialEvent(streak.code!, static _ => { });
    }
}
