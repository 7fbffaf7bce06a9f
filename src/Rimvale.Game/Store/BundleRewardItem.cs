/*
 * Builds its row once, in OnCreated: a plate with the item's icon, tinted by ColorOf, and two
 * lines of text from Describe. The reward type decides the tint, the wording and whether there is
 * an info button. A box is described by the player's highest unlocked court, which must exist by
 * then, and the same court is passed on to the details panel.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// An entry in the list of a bundle's contents, with the number and the kind of the items. For a box, it has the court's number, and a
/// button that opens the box's details.
/// </summary>
sealed class BundleRewardItem(MainGameHandler game, BoxRewardsInfo thing) : Component, IUIParent
{
    static readonly TextStyle ValueStyle = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };
    static readonly TextStyle KindStyle = TextStyles.Small with { Weight = FontWeight.SemiBold, Fill = Color.FromHex("#5E6B8C") };

    protected override void OnCreated()
    {
        this.Picture("kit/list-row").Filling();
        var plate = this.Part("Plate", 100, 128).AtLeft(12, 4);
        plate.Picture("kit/field").Filling().Color = ColorOf();
        var icon = plate.Part("Icon").At(0, 0);
        icon.Object.Scale = new(1.15f);
        StorePicture.DrawSmall(icon, game, thing);

        var (value, kind) = Describe();
        AddText(value, ValueStyle, 14);
        AddText(kind, KindStyle, -22);
        // Only a box has details to open, so other rewards end here without the button.
        if (thing.rewardType != SG_REWARD_TYPE.BOX) return;
        this.RoundButton("icons/info", "secondary", OnClickBoxInfo).AtTopRight(-32, -30).Object.Scale = new(0.7f);

        void AddText(Wording words, TextStyle style, float y)
        {
            // Both labels fill the same area, so only the offset y, added to the position that
            // Filling has set, keeps them apart.
            var label = this.Words(words, style).Filling(128, 0, 8, 0);
            (label.Align, label.Object.Position) = (Align.Start, label.Object.Position + new Vector2(0, y));
        }
    }

    /// <summary>
    /// Cards and balls reach the last case, where their rarity gives the color.
    /// </summary>
    Color ColorOf() => thing.rewardType switch
    {
        SG_REWARD_TYPE.COINS => Color.FromHex("#FFE08A"),
        SG_REWARD_TYPE.CASH => Color.FromHex("#E2CCFA"),
        SG_REWARD_TYPE.BOX => Color.FromHex("#E6D8C2"),
        _ => CommonCardResourceManager.GetcolorType(RewardItem.RarityOf(game, thing)),
    };

    (Wording Value, Wording Kind) Describe()
    {
        // Index counts from zero, so the court at index 0 is shown as number 1.
        if (thing.rewardType == SG_REWARD_TYPE.BOX)
            return (new("court_number", Parameter: game.gameSessionManager.MaxUnlockedCourt!.Index + 1),
                Wording.Plain(game.CommonBoxTextureManager.GetRewardBoxName(thing.id)));
        // A type without its own case here is labelled as balls.
        var kind = thing.rewardType switch
        {
            SG_REWARD_TYPE.COINS => "bundle_coins",
            SG_REWARD_TYPE.CASH => "bundle_gems",
            SG_REWARD_TYPE.CARD => "bundle_cards",
            _ => "bundle_balls",
        };
        // In an English culture, 2500 coins give "×2,500" with the key "bundle_coins", and a
        // single one gives "×1" with "bundle_coins_one".
        return (Wording.Plain($"×{thing.value.ToString("N0", CultureInfo.CurrentCulture)}"), thing.value == 1 ? $"{kind}_one" : kind);
    }

    void OnClickBoxInfo() => game.OpenPanel(new BoxInfoUIHandler(thing.id, game.gameSessionManager.MaxUnlockedCourt!.ID));
}
