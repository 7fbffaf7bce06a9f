/*
 * Builds one player's column from top to bottom: name, chips for trophies and ball, then a row of
 * cards. The name label is made once in OnCreated and must exist before Write, while the chips and
 * the cards are destroyed and rebuilt on each new call. Cards usually go through two steps:
 * LayCards puts down the backs, then TurnCards replaces their content in the same places.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>One player's part of the versus screen: the name, the trophies, the ball and the cards.</summary>
sealed class VersusSide(MainGameHandler game) : Component, IUIParent
{
    const float TurnSeconds = 0.12f;
    const float BetweenCards = 0.15f;
    const int MaxLargeCards = 5;

    readonly List<Area> _cards = [];
    Label _name = null!;
    Area? _chips;

    /// <summary>Shows the player's name, or another text in its place.</summary>
    public void Write(Wording name)
    {
        _name.Text = name.In(LocalizationManager.Of(Host));
    }

    /// <summary>Shows the player's trophies and their ball.</summary>
    public void ShowChips(long trophies, string ballId)
    {
        _chips?.Object.Destroy();
        _chips = this.Part("Chips", 600, 64).At(0, -192);
        // An unknown ball leaves the name empty and gives the ring the default colour.
        var ball = game.rgVDDataHolder.GetBallItemWithID(ballId);
        var name = _chips.Text(ball?.Name ?? "", TextStyles.TextOnDark);
        const float Trophies = 160;
        const float Gap = 44;
        var width = MathF.Max(176, name.Measure().X + 112);
        // Centres both chips as a pair. A name 100 wide gives a plate of 212 and a left edge of
        // -208, so the pair ends at 208.
        var left = -(Trophies + Gap + width) / 2;

        var cup = _chips.Part("Trophies", Trophies, 64).At(left + Trophies / 2, 0);
        cup.Picture("kit/chip").Filling();
        cup.Picture("icons/trophy", 72, 72).AtLeft(-16);
        cup.Text(trophies.ToString("N0", CultureInfo.CurrentCulture), TextStyles.Button with { Size = 32 }).Filling(54, 0, 18, 0);

        var plate = _chips.Part("Ball", width, 64).At(left + Trophies + Gap + width / 2, 0);
        plate.Picture("kit/chip").Filling();
        plate.Picture("match/versus-ball-ring").AtLeft(-16).Color = CommonCardResourceManager.GetcolorType(
            ball?.ballTypeEnum ?? CARD_BALL_TYPE.DEFAULT);
        BallPicture.Build(plate.Part("Picture", 74, 74).AtLeft(-5), ballId, 74);
        // The name was created before the plate because its width decides the plate's, so it has
        // to be ordered in front afterwards.
        name.Object.Order = _chips.Object.Children.Count;
        name.Sized(width - 104, 48).At(left + Trophies + Gap + width / 2 + 34, 0);
    }

    /// <summary>Shows this number of cards face down.</summary>
    public void LayCards(int count)
    {
        foreach (var card in _cards) card.Object.Destroy();
        _cards.Clear();
        // Six cards at step 104 span -260 to 260 between their middles, about as wide as five at
        // step 124.
        var (step, scale) = count > MaxLargeCards ? (104, 0.74f) : (124, 0.88f);
        for (var i = 0; i < count; i++)
        {
            var card = this.Part("Card", 132, 172).At(step * (i - (count - 1) / 2f), -340);
            card.Object.Scale = new(scale);
            card.Picture("match/card-back");
            _cards.Add(card);
        }
    }

    /// <summary>Turns the cards face up, either all at once or one after the other.</summary>
    public void TurnCards(IReadOnlyList<CardModel> cards, bool isAtOnce)
    {
        // Every card needs a place with the same index, so a different number lays a new row
        // first.
        if (cards.Count != _cards.Count) LayCards(cards.Count);
        for (var i = 0; i < cards.Count; i++)
        {
            var (place, card) = (_cards[i], cards[i]);
            if (isAtOnce)
            {
                Draw(place, card);
                continue;
            }
            // Remember the full scale now, because the tween ends at width zero, where the picture
            // is swapped unseen.
            var scale = place.Object.Scale;
            place.Object.TweenScale(new Vector2(0, scale.Y), TurnSeconds).Delay(i * BetweenCards).InRealTime().Then(() =>
            {
                SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_SELECT_CARD);
                Draw(place, card);
                place.Object.TweenScale(scale, TurnSeconds).Ease(Easing.OutBack).InRealTime();
            });
        }
    }

    protected override void OnCreated() =>
        _name = this.Text("", TextStyles.Heading with { Size = 80, OutlineWidth = 6 }).Sized(490, 110).At(0, -100);

    void Draw(Area place, CardModel card)
    {
        foreach (var child in place.Object.Children) child.Destroy();
        place.Picture("kit/shadow", 120, 160).At(0, -8);
        SelectedCard.Build(place, card, game);
    }
}
