/*
 * Draws a tappable tile that holds two pictures, a group of balls and a fan of cards, and shows
 * one at a time. OnCreated builds both, then sets LeadsToBalls, whose setter swaps them. A tap
 * just calls opened and leaves LeadsToBalls unchanged, so the code that handles the tap must set
 * it to change the picture.
 */
namespace Rimvale.Game;

/// <summary>The tile that switches between the cards and the balls.</summary>
sealed class CollectionSwitch(MainGameHandler game, Action opened) : Component, IUIParent
{
    Area _balls = null!;
    Area _cards = null!;

    /// <summary>
    /// Can't be set before OnCreated has built both areas. Setting the value it already has replays
    /// the pop from 0.7 to full size.
    /// </summary>
    public bool LeadsToBalls
    {
        get;
        set
        {
            field = value;
            var (shown, hidden) = value ? (_balls, _cards) : (_cards, _balls);
            (shown.Object.IsOn, hidden.Object.IsOn) = (true, false);
            shown.Object.Scale = new(0.7f);
            shown.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
        }
    }

    protected override void OnCreated()
    {
        this.Picture("kit/shadow").Filling(0, 10, 0, -10);
        Object.Get<Area>().MakeButton(opened);
        this.Picture("kit/tile-sky").Filling();
        _balls = this.Part("Balls", 224, 220);
        _balls.Picture("match/ball-shadow").At(0, -22).Object.Scale = new(1.5f);
        Draw("o103", 100, -54, 94, -10);
        Draw("o95", 100, 56, 98, 20);
        Draw("o84", 160, 0, 66, 14);
        AddName(_balls, "balls");

        _cards = this.Part("Cards", 224, 220);
        var cards = game.rgVDDataHolder.cardModelInfo;
        // Later cards cover earlier ones, so the large upright card comes last, in front of the
        // two tilted ones.
        foreach (var (kind, x, y, turn, size) in new[]
        {
            (Rules.Cards.CARD_TYPE.MAGNET, -52f, 70f, 14f, 0.9f), (Rules.Cards.CARD_TYPE.VAMPIRE_BUCKETS, 52, 70, -14, 0.9f),
            (Rules.Cards.CARD_TYPE.FREEZER, 0, 66, 0, 1.1f),
        })
        {
            // A kind that the card data lacks just leaves a gap in the fan.
            if (cards.Find(card => card.type == kind) is not { } card) continue;
            var place = _cards.Part("Card").At(x, y).Object;
            (place.Rotation, place.Scale) = (turn, new(size));
            SelectedCard.Build(place.Get<Area>(), card, game, hasMark: false);
        }
        AddName(_cards, "cards");
        // Until this hides the cards, both pictures are on.
        LeadsToBalls = true;

        void Draw(string id, float size, float x, float y, float turn)
        {
            var ball = _balls.Part("Ball", size, size).At(x, y);
            BallPicture.Build(ball, id, size).Object.Rotation = turn;
        }

        static void AddName(Area on, Wording words) => on.Words(words, TextStyles.Button).Sized(200, 48).At(0, -66);
    }
}
