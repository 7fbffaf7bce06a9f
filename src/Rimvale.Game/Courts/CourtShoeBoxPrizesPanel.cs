/*
 * Shows what the boxes of a court can hold: a window onto the court with its boxes and the ranges
 * of coins and gems, and below it a row of cards. OnCreated builds both, and AddWindow calls
 * AddBoxes and, for a locked court, AddLock. Boxes and cards come from comma-separated codes of
 * the court. Codes without a picture or a card are left out before the layout, so the others share
 * the width without gaps.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>The possible contents of the boxes that can be won on a court.</summary>
public sealed class CourtShoeBoxPrizesPanel(WagerGateWayInfo court) : VaziRiza
{
    const float MaxWidth = 1180;
    const float CardWidth = 300;

    static readonly Color Locked = Color.FromHex("#8A8A9C");

    public override bool dismissPopupWithoutsideTouch => true;

    /// <summary>Returns the cards that can be found in boxes from this court on.</summary>
    public static IEnumerable<CardModel> FindCards(MainGameHandler game, WagerGateWayInfo court) =>
        court.cardUnlocks.Split(',').Select(Codes.GetSecondPartOfCodeSeperatedByDash)
            .Select(game.rgVDDataHolder.GetCardItemWithID).OfType<CardModel>();

    protected override void OnCreated()
    {
        var panel = this.Panel(new("court_shoebox", Parameter: court.Index + 1), 1264, 792, OnClose).At(0, -16);
        AddWindow(panel);
        panel.Words("court_cards", TextStyles.Text with { Weight = FontWeight.Bold }).Sized(1100, 40).At(0, -2);
        var cards = FindCards(game, court).ToArray();
        // Up to five cards stand 236 apart, and more of them move closer together to stay within
        // MaxWidth. Eight cards have a step of 147.5 and a scale of (147.5 - 12) / 300, about
        // 0.45, which leaves 12 between them. The row is centred, so a single card stands at x =
        // 0.
        var step = Math.Min(236, MaxWidth / Math.Max(1, cards.Length));
        for (var i = 0; i < cards.Length; i++)
        {
            var card = panel.Part(cards[i].CardID, CardWidth, 400).At(step * (i - (cards.Length - 1) / 2f), -196);
            card.Object.Scale = new(Math.Min(0.74f, (step - 12) / CardWidth));
            DrawCard(card, cards[i]);
            // The button needs its own copy of the card: the loop has one i for all buttons, and
            // it equals cards.Length by the time the player presses one.
            var it = cards[i];
            card.MakeButton(() =>
            {
                Hide();
                game.OpenPanel(new CardInfoPanel(it));
            });
        }
    }

    /// <summary>
    /// Equal ends give a single number, so that a fixed prize doesn't look like a range.
    /// </summary>
    static string Range(int from, int to) => from == to
        ? from.ToString("N0", CultureInfo.CurrentCulture)
        : $"{from.ToString("N0", CultureInfo.CurrentCulture)}–{to.ToString("N0", CultureInfo.CurrentCulture)}";

    void AddWindow(Area panel)
    {
        var isOpen = game.gameSessionManager.IsRoomUnlockedFromServer(court.ID);
        var window = panel.Part("Court", 1184, 264).At(0, 176);
        window.Object.Add(new Sprite { Picture = Host.Art["kit/field"] });
        window.Object.Add(new Mask());
        var land = window.Part("Land").At(-17, 11);
        land.Object.Scale = new(0.62f);
        var light = land.Object.Add(new Tint { Color = isOpen ? Color.White : Locked });
        // Without a model or art for the scenery, the window keeps its plain field, and the ground
        // and the boxes are still drawn.
        if (game.rgVDDataHolder.GetCourtModelWithID(court.courtID)?.assetBundleName is { } scenery
            && Scenery.Has(Host, $"courts/{scenery}"))
            Scenery.DrawLand(land, $"courts/{scenery}");
        window.Part("Ground", 1184, 80).AtBottom().Object.Add(new Box { Color = Color.FromHex("#D9A56C") });
        window.Part("Edge", 1184, 8).AtBottom(72).Object.Add(new Box { Color = Color.FromHex("#F0C48C") });

        AddBoxes(window);
        // Each range moves y down by 80 for what follows, so the lock must come last. On a locked
        // court with both ranges, they are at 88 and 8, and the lock is at -72. A range that ends
        // at 0 takes no space.
        var y = isOpen ? 60 : 88;
        if (court.coinsEndRange > 0) AddRange("icons/coin", Range(court.coinsStartRange, court.coinsEndRange));
        if (court.gemsEndRange > 0) AddRange("icons/gem", Range(court.gemsStargeRange, court.gemsEndRange));
        if (!isOpen) AddLock(window.Part("Lock", 264, 64).At(436, y));

        void AddRange(string icon, string text)
        {
            window.Chip(icon, text).At(436, y);
            y -= 80;
        }
    }

    /// <summary>Adds the types of boxes that can be won on the court, side by side.</summary>
    void AddBoxes(Area window)
    {
        const float Left = -552;
        const float Width = 776;
        const float UsualStep = Width / 3;
        var boxes = court.rewarBoxes.Split(',').Select(game.CommonBoxTextureManager.GetRewardItemSprite).OfType<Picture>().ToArray();
        // Up to three boxes keep their full size. Four have a step of 194 and a scale of 0.75.
        // Each stands in the middle of its share of the width, so a single box is at x = -164.
        var step = Width / Math.Max(1, boxes.Length);
        for (var i = 0; i < boxes.Length; i++)
        {
            var place = window.Part("Box").At(Left + step * (i + 0.5f), -112);
            place.Object.Scale = new(Math.Min(1, step / UsualStep));
            place.Picture("boxes/shadow");
            place.Picture(boxes[i]);
        }
    }

    /// <summary>Shows how many of the trophies for this court the player has.</summary>
    void AddLock(Area on)
    {
        var (has, needs) = (game.gameSessionManager.HudInfo.trophies, court.Cost[0].UnlockTrophies);
        on.Picture("kit/chip").Filling();
        on.Picture("icons/lock", 72, 72).AtLeft(-14);
        // A court that needs no trophies has a full bar, because 0 / 0 would not be a number. The
        // cast keeps the fraction: 150 of 200 trophies give 0.75, but whole numbers would give 0.
        on.Bar(178, "gold").AtRight(20).Value = needs == 0 ? 1 : (float)has / needs;
        on.Text($"{has.ToString(CultureInfo.CurrentCulture)}/{needs.ToString(CultureInfo.CurrentCulture)}",
            TextStyles.Button with { Size = 28 })
            .Sized(178, 40).AtRight(20, 1);
    }

    void DrawCard(Area on, CardModel card)
    {
        CardPicture.Build(on, game, card);
        var session = game.gameSessionManager;
        // Cards that the player has show their count. The others show a lock and the number of
        // this court, counted from 1.
        if (session.IsBoosterCardUnlocked(card.CardID))
        {
            on.Text($"×{session.GetCardCount(card.CardID)}", TextStyles.Button with { Size = 32 }).Sized(240, 40).At(0, -154);
            return;
        }
        on.Picture("icons/lock", 46, 46).At(-104, -152);
        on.Words(new("court_from", Parameter: court.Index + 1), TextStyles.Button with { Size = 30 }).Sized(190, 40).At(18, -154);
    }
}
