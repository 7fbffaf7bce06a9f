namespace Rimvale.Game;

/// <summary>The cards and balls that team members have given to the player. The player gets them in the menu.</summary>
public sealed class GivenCards(MainGameHandler game)
{
    /// <summary>The maximum number of cards and balls that are shown above the text.</summary>
    const int Shown = 5;

    public static bool AreThere(MainGameHandler game) =>
        game.runTimeInfoHandler.showCardsOnLaunch && game.vdApiHandler.donatedCardsList.Count > 0;

    /// <summary>Collects the waiting gifts from the server, and shows them to the player.</summary>
    public IEnumerator<Wait> Show()
    {
        var run = game.runTimeInfoHandler;
        var waiting = game.vdApiHandler.donatedCardsList;
        if (!AreThere(game)) yield break;
        run.showCardsOnLaunch = false;
        IReadOnlyList<GivenCard>? gifts = null;
        game.vdApiHandler.UpdateRequestedCardDataAFterClaiming(
            game.gameSessionManager.UserID, [.. waiting.Select(static gift => gift.tid)], answer => gifts = answer);
        yield return Wait.Until(() => gifts is not null);
        // Gifts that the server can't hand out now will come later.
        if (gifts is null or []) yield break;
        yield return Wait.For(Tell(gifts));
    }

    /// <summary>Shows the player the gifts that they have received.</summary>
    public AlertContainer Tell(IReadOnlyList<GivenCard> gifts)
    {
        var alert = new AlertContainer(Describe(gifts))
        {
            Title = "chat_gift", AnalyticsId = RVConstants.Alert_Received_Cards, Decorate = (_, panel) => Draw(panel, gifts),
        };
        game.CreateAlert(alert);
        return alert;
    }

    /// <summary>Returns the text that says what the gifts are and who gave them.</summary>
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

    /// <summary>Returns the name of a card or ball, or null if this version of the game doesn't know it.</summary>
    public static string? NameOf(MainGameHandler game, string id, bool isBall) =>
        isBall ? game.rgVDDataHolder.GetBallItemWithID(id)?.Name : game.rgVDDataHolder.GetCardItemWithID(id)?.CardName;

    /// <summary>Shows the gifts above the panel, arranged like a hand of cards.</summary>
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
