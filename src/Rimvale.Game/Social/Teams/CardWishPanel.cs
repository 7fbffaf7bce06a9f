/*
 * Lets the player pick a card or ball from two scrolling pages, of which one is on at a time.
 * OnCreated builds the frame with empty pages and starts Fill, which adds the balls in one go and
 * then the cards over several frames. Pressing a cell leads to Wish, which passes the choice to
 * the callback and then closes the panel. Sending it is up to the caller.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The panel where the player chooses a card or ball to ask their team for. It must be one that they own and can use more copies of.
/// </summary>
/// <param name="wished">Called with the chosen card or ball.</param>
sealed class CardWishPanel(Action<CardWish> wished) : VaziRiza
{
    const float PanelWidth = 1120;
    const float CardScale = 0.52f;
    /// <summary>
    /// Fill builds this many cards, then waits a frame, so that a large collection doesn't hold up
    /// a single frame: 10 cards come as 4, 4 and 2.
    /// </summary>
    const int CardsAFrame = 4;

    ScrollView _cards = null!;
    ScrollView _balls = null!;

    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated()
    {
        var panel = this.Panel("chat_ask_for", PanelWidth, 800, OnClose);
        _cards = AddPage(panel);
        _balls = AddPage(panel);
        _balls.Object.IsOn = false;
        // Page numbers follow the order of the labels, so the cards must stay first.
        panel.Tabs(440, page => (_cards.Object.IsOn, _balls.Object.IsOn) = (page == 0, page == 1), "cards", "balls").AtTop(72);
        panel.Part("Cat").AtTop(4, 400).Object.Add(new SleepingCat(SleepingCat.Ginger)).Land(0.3f);
        Run(Fill());
    }

    static ScrollView AddPage(Area panel) => panel.Scroll(1040, 604).AtTop(164);

    IEnumerator<Wait> Fill()
    {
        var balls = _balls.Grid(5, 180, 200, 12);
        foreach (var ball in game.rgVDDataHolder.ballsManager.GetBallsList())
            if (ball.BallID != BallItem.Classic && game.collection.FindBall(ball.BallID) is { } owned)
                AddBall(balls, ball, owned.balls_count);
        var cards = _cards.Grid(5, 180, CardPicture.Height * CardScale, 12);
        foreach (var chunk in game.rgVDDataHolder.cardsManager.GetOwnedCards().Where(CanGrow).Chunk(CardsAFrame))
        {
            foreach (var card in chunk)
            {
                var cell = cards.Part(card.CardID);
                CardPicture.Build(cell, game, card).WithState().At(0, 0).Object.Scale = new(CardScale);
                cell.MakeButton(() => Wish(card.CardName, isBall: false, card.CardID));
            }
            yield return Wait.NextFrame;
        }
    }

    /// <summary>
    /// A card without a next upgrade at its current level is left out.
    /// </summary>
    bool CanGrow(CardModel card) => card.GetNextUpgrade(game.gameSessionManager.GetCardLevel(card.CardID)) is not null;

    void AddBall(IUIParent on, BallModel ball, int count)
    {
        var cell = on.Part(ball.BallID);
        cell.Picture("kit/list-row").Filling();
        BallPicture.Build(cell.Part("Ball").At(0, 26), ball.BallID, 108);
        cell.Text(ball.Name, TextStyles.Text with { Weight = FontWeight.Bold, Size = 24 }).Sized(164, 32).AtBottom(34);
        cell.Text($"×{count.ToString(CultureInfo.CurrentCulture)}",
            TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold }).Sized(164, 28).AtBottom(10);
        cell.MakeButton(() => Wish(ball.Name, isBall: true, ball.BallID));
    }

    void Wish(string name, bool isBall, string id)
    {
        // The text is put into the player's language here, so the wish carries finished words, not
        // a key.
        wished(new(new Wording("chat_wish", Parameter: name).In(LocalizationManager.Of(Host)), isBall, id));
        OnClose();
    }
}
