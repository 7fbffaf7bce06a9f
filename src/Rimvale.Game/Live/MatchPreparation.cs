using System.Globalization;
using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>Gets the player ready for a match on the court that they chose: their ball, their cards, and the match's order.</summary>
public sealed class MatchPreparation(MainGameHandler game)
{
    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Makes the order of the match. Who chose no court plays on the first.</summary>
    public GameStartParameters Prepare()
    {
        var room = Session.challengeInfo ??= Session.GetWagerGateWayInfo(VDConstants.FIRST_ROOM)!;
        // The ball that everybody has steps in for one that has run out.
        if (Session.GetBallCardCount(Session.selectedBallID) == 0) Session.selectedBallID = VDConstants.DEFAULT_BALL;
        ChooseCards();

        var order = game.gameStartParameters;
        if (order?.IsEventMultiplayer() != true) order = new GameStartParameters(Session).InitRegularGame(null);
        var ball = order.GetBallData(Session.selectedBallID, Session.GetBallUpgradedLevelNumberWithId(Session.selectedBallID)) ?? order.localBallData!;
        order.SetLocalPlayerBallData(ball, room.Name, game.rgVDDataHolder.GetCourtModelWithID(room.courtID)!);
        (order.localPlayerName, order.localTrophies) = (Session.ProfileName, Session.HudInfo.trophies);
        (order.localPicture, order.localPlayerColor) = (game.runTimeInfoHandler.profilePic, game.runTimeInfoHandler.selectedProfileColor);
        return game.gameStartParameters = order;
    }

    /// <summary>Asks the server whether the player may play with all this. If not, the game begins anew with what the server knows.</summary>
    public void Validate()
    {
        var room = Session.challengeInfo!;
        game.serverGameState.UpdateGameState(new GameValidationRequest(
            room.roomCatagoriCode.Replace("oc", "", StringComparison.Ordinal),
            Codes.GetNumber(room.ID),
            Join(Session.SelectedCardsList),
            Codes.GetNumber(Session.selectedBallID),
            (int)game.gameStartParameters!.gameType,
            game.runTimeInfoHandler.isFreeEntry));
    }

    /// <summary>The numbers of cards. The server takes an empty text for a missing one.</summary>
    internal static string Join(IEnumerable<CardModel> cards) =>
        string.Join(',', cards.Select(static card => Codes.GetNumber(card.CardID))) is { Length: > 0 } numbers ? numbers : " ";

    /// <summary>Takes the cards of the selected deck along, in any order.</summary>
    void ChooseCards()
    {
        var decks = game.managers!.deckManager;
        decks.UpdateDefaultCardsForDeck();
        var chosen = Session.SelectedCardsList;
        chosen.Clear();
        if (decks.SelectedDeck is not { } deck) return;
        chosen.AddRange(deck.slotsData.Select(slot => game.rgVDDataHolder.GetCardItemWithID(slot.cardId ?? "")).OfType<CardModel>());
        game.Host.Random.Shuffle(CollectionsMarshal.AsSpan(chosen));
    }
}
