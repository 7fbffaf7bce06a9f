using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>Makes the match that the player goes to, in place of the last one. Whoever lets them play asks here, and then opens its scene.</summary>
public sealed class MatchPreparation(MainGameHandler game)
{
    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Makes a match against others, to which the player brings their ball and the cards of their deck.</summary>
    /// <param name="court">The court whose fee and prizes it is played for.</param>
    /// <param name="order">What was ordered, if it isn't a regular match.</param>
    /// <param name="isFreeEntry">Whether a video paid the fee.</param>
    public CurrentMatch PrepareDuel(WagerGateWayInfo court, GameStartParameters? order = null, bool isFreeEntry = false)
    {
        // The ball that everybody has steps in for one that has run out.
        if (Session.GetBallCardCount(Session.selectedBallID) == 0) Session.selectedBallID = VDConstants.DEFAULT_BALL;
        order ??= new GameStartParameters(Session).InitRegularGame(court);
        var ball = order.GetBallData(Session.selectedBallID, Session.GetBallUpgradedLevelNumberWithId(Session.selectedBallID))
            ?? order.localBallData!;
        order.SetLocalPlayerBallData(ball, court.Name, game.rgVDDataHolder.GetCourtModelWithID(court.courtID)!);
        order.localPlayerColor = game.runTimeInfoHandler.selectedProfileColor;
        return Prepare(new(order) { Court = court, Cards = DrawCards(), isFreeEntry = isFreeEntry });
    }

    /// <summary>Takes a match over whose order says all that is played with.</summary>
    public CurrentMatch Prepare(CurrentMatch match)
    {
        var order = match.Parameters;
        // A replay shows who the player was.
        if (!order.isReplay)
            (order.localPlayerName, order.localTrophies, order.LocalPicture) =
                (Session.ProfileName, Session.HudInfo.trophies, game.runTimeInfoHandler.profilePic);
        return game.match = match;
    }

    /// <summary>Asks the server whether the player may play with all this. If not, the game begins anew with what the server knows.</summary>
    public void Validate()
    {
        var (match, court) = (game.match!, game.match!.Court!);
        game.serverGameState.UpdateGameState(new GameValidationRequest(
            court.roomCatagoriCode.Replace("oc", "", StringComparison.Ordinal),
            Codes.GetNumber(court.ID),
            Join(match.Cards),
            Codes.GetNumber(Session.selectedBallID),
            (int)match.Parameters.gameType,
            match.isFreeEntry,
            court.Cost[0].Coins));
    }

    /// <summary>The numbers of cards. The server takes an empty text for a missing one.</summary>
    internal static string Join(IEnumerable<CardModel> cards) =>
        string.Join(',', cards.Select(static card => Codes.GetNumber(card.CardID))) is { Length: > 0 } numbers ? numbers : " ";

    /// <summary>The cards of the selected deck, in any order.</summary>
    List<CardModel> DrawCards()
    {
        var decks = game.Managers!.deckManager;
        decks.UpdateDefaultCardsForDeck();
        List<CardModel> cards =
            [.. decks.SelectedDeck?.slotsData.Select(slot => game.rgVDDataHolder.GetCardItemWithID(slot.cardId ?? "")).OfType<CardModel>()
                ?? []];
        game.Host.Random.Shuffle(CollectionsMarshal.AsSpan(cards));
        return cards;
    }
}
