namespace Rimvale.Game;

/// <summary>The cards and balls that others in the team have given to the player, who gets them at home.</summary>
sealed class GivenCards(MainGameHandler game)
{
    /// <summary>So many are shown above the words.</summary>
    const int Shown = 5;

    public static bool AreThere(MainGameHandler game) => game.runTimeInfoHandler.showCardsOnLaunch && game.vdApiHandler.donatedCardsList.Count > 0;

    /// <summary>Takes in what waits, and shows it.</summary>
    public IEnumerator<Wait> Show()
    {
        var run = game.runTimeInfoHandler;
        var waiting = game.vdApiHandler.donatedCardsList;
        if (!AreThere(game)) yield break;
        run.showCardsOnLaunch = false;
        // The server goes first: copies that it doesn't know yet couldn't be used.
        IReadOnlyList<GivenCard>? gifts = null;
        game.vdApiHandler.UpdateRequestedCardDataAFterClaiming(
            game.gameSessionManager.UserID, [.. waiting.Select(static gift => gift.tid)], answer => gifts = answer);
        yield return Wait.Until(() => gifts is not null);
        // What it can't give out now comes later.
        if (gifts is null or []) yield break;
        foreach (var gift in gifts)
        {
            if (gift.isBall) game.collection.AddBall(new(gift.id, gift.qty));
            else game.collection.AddCard(new(gift.id, gift.qty));
        }
        var alert = new AlertContainer(new Wording("chat_received_cards", Parameter: gifts.Count))
        {
            AnalyticsId = RVConstants.Alert_Received_Cards, Scenery = (_, panel) => Draw(panel, gifts),
        };
        game.CreateAlert(alert);
        yield return Wait.For(alert);
    }

    /// <summary>Lays them out like a hand above the panel.</summary>
    void Draw(Area panel, IReadOnlyList<GivenCard> gifts)
    {
        var count = Math.Min(gifts.Count, Shown);
        for (var i = 0; i < count; i++)
        {
            var aside = i - (count - 1) / 2f;
            var place = panel.Part("Given").AtTop(-140 + 8 * aside * aside, 128 * aside);
            place.Object.Rotation = -5 * aside;
            if (gifts[i].isBall) BallPicture.Draw(place, gifts[i].id, 128);
            else if (game.rgVDDataHolder.GetCardItemWithID(gifts[i].id) is { } card) SelectedCard.Draw(place, card, game);
            place.Object.Scale = Vector2.Zero;
            place.Object.TweenScale(1.1f, 0.3f).Ease(Easing.OutBack).Delay(0.2f + 0.08f * i).InRealTime();
        }
    }
}
