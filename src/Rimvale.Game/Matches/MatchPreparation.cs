using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>The preparation of the player's next match, which replaces the last one. The caller then loads the next scene.</summary>
public sealed class MatchPreparation(MainGameHandler game)
{
    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Prepares a match against an opponent. The player brings their selected ball and the cards of their deck.</summary>
    /// <param name="court">The court whose fee and prizes apply.</param>
    /// <param name="parameters">The match's parameters, or null for a regular match.</param>
    /// <param name="isFreeEntry">Whether the player watched a video instead of paying the fee.</param>
    public CurrentMatch PrepareDuel(WagerGateWayInfo court, GameStartParameters? parameters = null, bool isFreeEntry = false)
    {
        // If the player has no copies of the selected ball left, use the ball that everybody has.
        if (Session.GetBallCardCount(Session.selectedBallID) == 0) Session.selectedBallID = VDConstants.DEFAULT_BALL;
        parameters ??= new GameStartParameters(Session).InitRegularGame(court);
        var ball = parameters.GetBallData(Session.selectedBallID, Session.GetBallUpgradedLevelNumberWithId(Session.selectedBallID))
            ?? parameters.localBallData!;
        parameters.SetLocalPlayerBallData(ball, court.Name, game.rgVDDataHolder.GetCourtModelWithID(court.courtID)!);
        parameters.localPlayerColor = game.runTimeInfoHandler.selectedProfileColor;
        return Prepare(new(parameters) { Court = court, Cards = DrawCards(), isFreeEntry = isFreeEntry });
    }

    /// <summary>Makes this match the current one. Unless it is a replay, adds the player's name, trophies and picture.</summary>
    public CurrentMatch Prepare(CurrentMatch match)
    {
        var parameters = match.Parameters;
        // A replay already has the name and picture that the player had in the recorded match.
        if (!parameters.isReplay)
            (parameters.localPlayerName, parameters.localTrophies, parameters.LocalPicture) =
                (Session.ProfileName, Session.HudInfo.trophies, game.runTimeInfoHandler.profilePic);
        return game.match = match;
    }

    /// <summary>
    /// Lets the server check that the player is allowed to play this match. If they aren't, an alert tells them that the game must reload.
    /// </summary>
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

    /// <summary>Returns the cards in the form that requests use: their numbers, joined by commas, or a space if there are none.</summary>
    internal static string Join(IEnumerable<CardModel> cards) =>
        string.Join(',', cards.Select(static card => Codes.GetNumber(card.CardID))) is { Length: > 0 } numbers ? numbers : " ";

    /// <summary>Returns the cards of the selected deck in random order.</summary>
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
