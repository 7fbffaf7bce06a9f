namespace Rimvale.Game;

/// <summary>The cards and balls that others in the team have given to the player, who gets them at home.</summary>
public sealed class GivenCards(MainGameHandler game)
{
    /// <summary>So many are shown above the words.</summary>
    const int Shown = 5;

    public static bool AreThere(MainGameHandler game) =>
        game.runTimeInfoHandler.showCardsOnLaunch && game.vdApiHandler.donatedCardsList.Count > 0;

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
        yield return Wait.For(Tell(gifts));
    }

    /// <summary>Shows the player what is theirs now.</summary>
    public AlertContainer Tell(IReadOnlyList<GivenCard> gifts)
    {
        var alert = new AlertContainer(Describe(gifts))
        {
            Title = "chat_gift", AnalyticsId = RVConstants.Alert_Received_Cards, Decorate = (_, panel) => Draw(panel, gifts),
        };
        game.CreateAlert(alert);
        return alert;
    }

    /// <summary>Says what came, and from whom.</summary>
    Wording Describe(IReadOnlyList<GivenCard> gifts)
    {
        const int MostNames = 3;
        var texts = LocalizationManager.Of(game.Host);
        var givers = gifts.Select(static gift => gift.giver).Distinct().ToList();
        var from = givers.Count > MostNames || givers.Contains("") ? texts.GetText("chat_gift_team") : string.Join(" & ", givers);
        var what = gifts is [var gift] && NameOf(game, gift.id, gift.isBall) is { } name
            ? name
            : new Wording("chat_gifts", Parameter: gifts.Sum(static gift => gift.qty)).In(texts);
        return new("chat_gift_from", Parameter: new object[] { what, from });
    }

    /// <summary>What a card or ball is called; nothing when only another version of the game knows it.</summary>
    public static string? NameOf(MainGameHandler game, string id, bool isBall) =>
        isBall ? game.rgVDDataHolder.GetBallItemWithID(id)?.Name : game.rgVDDataHolder.GetCardItemWithID(id)?.CardName;

    /// <summary>Lays them out like a hand above the panel.</summary>
    void Draw(Area panel, IReadOnlyList<GivenCard> gifts)
    {
        var count = Math.Min(gifts.Count, Shown);
        for (var i = 0; i < count; i++)
        {
            var aside = i - (count - 1) / 2f;
            var place = panel.Part("Given").AtTop(-140 + 8 * aside * aside, 128 * aside);
            place.Object.Rotation = -5 * aside;
            if (gifts[i].isBall) BallPicture.Build(place, gifts[i].id, 128);
            else if (game.rgVDDataHolder.GetCardItemWithID(gifts[i].id) is { } card) SelectedCard.Build(place, card, game);
            place.Object.Scale = Vector2.Zero;
            place.Object.TweenScale(1.1f, 0.3f).Ease(Easing.OutBack).Delay(0.2f + 0.08f * i).InRealTime();
        }
    }
}
