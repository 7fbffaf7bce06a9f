namespace Rimvale.Game.Tests;

public sealed class GivenCardsTests : IDisposable
{
    readonly LiveGames _games = new();

    public void Dispose() => _games.Dispose();

    [Fact]
    public void A_card_given_to_an_offline_team_member_waits_for_them_and_is_added_once()
    {
        var (ann, ben) = (_games.Players[0], _games.Players[1]);
        var (annsId, bensId) = (ann.Root.gameSessionManager.UserID, ben.Root.gameSessionManager.UserID);
        var card = ann.Root.collection.Cards[0].card_id;
        _games.Look(annsId, player => (player.profile.scores.coins, Find(player).cards_count) = (1000, 3));
        Assert.True(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.CreateTeam("Goats", 0, "Never", TeamType.Open, "01", answered)));
        var team = ann.Root.runTimeInfoHandler.currentUserClanId;
        Assert.True(_games.Ask<bool>(answered => ben.Root.teamAPIHandler.JoinUserToClan(team, answered)));
        Assert.True(_games.Ask<bool>(answered => ben.Root.teamAPIHandler.Say(team, ChatMessageType.REQUEST_CARD,
            new CardWish("Anyone?", isBall: false, card).Write(), number => answered(number is not null))));
        var before = ben.Root.gameSessionManager.GetCardCount(card);
        _games.Close(ben);

        Assert.True(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.donateCard(bensId, card, answered)));
        Assert.False(_games.Ask<bool>(answered => ann.Root.teamAPIHandler.donateCard(bensId, card, answered)));

        // Ben's game ends before it has added the card. At the next start, he has it.
        for (var run = 0; run < 2; run++)
        {
            ben = Open();
            var api = ben.Root.vdApiHandler;
            Assert.Equal(run == 0 ? [(card, 1, ann.Root.gameSessionManager.ProfileName)] : [],
                api.donatedCardsList.Select(static gift => (gift.id, gift.qty, gift.giver)));
            Assert.Equal(before + run, ben.Root.gameSessionManager.GetCardCount(card));
            if (run == 0)
                Assert.Single(_games.Ask<IReadOnlyList<GivenCard>>(answered =>
                    api.UpdateRequestedCardDataAFterClaiming(bensId, [api.donatedCardsList[0].tid], answered)));
            Assert.Empty(api.donatedCardsList);
            _games.Close(ben);
        }
        Assert.Equal((2, before + 1), (_games.Look(annsId, Find).cards_count, _games.Look(bensId, Find).cards_count));

        CardsSessionInfo Find(Server.Player player) => player.cards.Find(it => it.card_id == card)!;
    }

    LiveGames.Player Open()
    {
        var player = _games.Add(1);
        _games.RunUntil(() => player.Root.runTimeInfoHandler.launchOperationsCompleted);
        return player;
    }
}
