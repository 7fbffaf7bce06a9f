namespace Rimvale.Game.Tests;

/// <summary>The texts that two players read when one of them asks the other for a rematch.</summary>
public sealed class RematchTests
{
    [Fact]
    public void A_rematch_request_can_be_withdrawn_or_time_out_and_waits_while_a_player_buys_coins()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);

        // Ann withdraws her request.
        Play();
        ann.Results!.Object.Find<Rematch>()!.Ask();
        games.RunUntil(() => Reads(bob, "Alert_Rematch_Confirmation"));
        games.RunFor(1);
        ann.Root.Object.Press("Cancel");
        games.RunUntil(() => Reads(bob, "Alert_Opponent_rejected_request") && ann.Root.popupController.Unanswered is []);
        AssertReason(games, ann, "Alert_Rematch_off");
        AssertReason(games, bob, "Alert_Opponent_rejected_request");

        // Ann withdraws her request while Bob accepts it.
        Play();
        ann.Results!.Object.Find<Rematch>()!.Ask();
        games.RunUntil(() => Reads(bob, "Alert_Rematch_Confirmation"));
        games.RunFor(1);
        ann.Root.Object.Press("Cancel");
        bob.Root.Object.Press("Yes");
        games.RunUntil(() => Reads(bob, "Alert_Opponent_rejected_request"));

        // Bob has too few coins, and sees Ann waiting while he buys some. His acceptance is sent after that.
        Play();
        bob.Root.gameSessionManager.HudInfo.coins = 0;
        ann.Results!.Object.Find<Rematch>()!.Ask();
        games.RunUntil(() => Reads(bob, "Alert_Rematch_Confirmation"));
        games.RunFor(1);
        bob.Root.Object.Press("Yes");
        var played = bob.Match;
        Assert.NotNull(BuyCoins(bob).Object.FindBelow<Portrait>());
        games.RunUntil(() => games.Players.TrueForAll(player =>
            player.Match is { gsm.didBeginGame: true } match && match != played && player.Results is null));

        // Ann must buy coins before she can ask, and Bob doesn't answer.
        PlayToTheEnd(games);
        ann.Root.gameSessionManager.HudInfo.coins = 0;
        ann.Results!.Object.Find<Rematch>()!.Ask();
        BuyCoins(ann);
        games.RunUntil(() => Reads(ann, "Alert_Waiting_for_opponent_response") && Reads(bob, "Alert_Rematch_Confirmation"));
        Assert.DoesNotContain("Try again", ann.Root.Object.Texts());
        games.Speed = 8;
        games.RunUntil(() => Reads(ann, "Alert_Rematch_unanswered") && Reads(bob, "Alert_Rematch_missed"));
        AssertReason(games, ann, "Alert_Rematch_unanswered");
        AssertReason(games, bob, "Alert_Rematch_missed");

        void Play()
        {
            foreach (var player in games.Players) player.Root.ClearPopups();
            if (ann.Results is not null) games.GoHome();
            games.Meet();
            PlayToTheEnd(games);
        }

        // Buys coins in the store that has opened. After that, the request or the acceptance is sent automatically.
        StoreOutOfPanelInfo BuyCoins(LiveGames.Player player)
        {
            StoreOutOfPanelInfo? store = null;
            games.RunUntil(() => (store = player.Host.Find<StoreOutOfPanelInfo>()) is not null);
            games.RunFor(1);
            store!.Object.Press("20");
            games.RunFor(1);
            player.Root.Object.Press("<sprite=0> 20");
            return store;
        }
    }

    [Fact]
    public void After_a_lost_connection_the_rematch_button_says_which_player_was_gone()
    {
        using var games = new LiveGames();
        games.Meet();
        PlayToTheEnd(games);
        var (ann, bob) = (games.Players[0], games.Players[1]);
        ann.Line.IsCut = true;
        games.RunUntil(() => games.Players.TrueForAll(static player => PlayerVsPlayer.Find(player.Host) is null));
        AssertReason(games, ann, "Alert_Line_gone_for_too_long");
        AssertReason(games, bob, "Alert_Opponent_left_Cannot_rematch");
    }

    [Fact]
    public void A_player_who_leaves_the_store_without_gems_is_asked_about_the_rematch_again()
    {
        using var games = new LiveGames();
        games.Meet();
        PlayToTheEnd(games);
        var winner = games.Players.Single(static player => player.Root.rewardBoxes.MatchBox is not null);
        winner.Root.rewardBoxes.MatchBox!.slot_number = BoxesSessionInfo.NoSlot;
        winner.Root.gameSessionManager.HudInfo.cash = 0;
        var loser = games.Players.Single(player => player != winner);

        loser.Results!.Object.Find<Rematch>()!.Ask();
        Press(games, winner, "Alert_Rematch_Confirmation", "Yes");
        Press(games, winner, "Alert_Slots_Full", "Open now");
        games.RunUntil(() => winner.Host.Find<StoreOutOfPanelInfo>() is not null);
        games.RunFor(1);
        Assert.True(Reads(loser, "Alert_Waiting_for_opponent_response"));
        winner.Host.Find<StoreOutOfPanelInfo>()!.OnClose();
        Press(games, winner, "Alert_Rematch_Confirmation", "Yes");
        Press(games, winner, "Alert_Slots_Full", "Leave it");
        games.RunUntil(() =>
            games.Players.TrueForAll(static player => player.Match is { gsm.didBeginGame: true } && player.Results is null));
    }

    [Fact]
    public void A_player_decides_about_a_lost_win_streak_before_they_accept_a_rematch()
    {
        using var games = new LiveGames();
        games.Meet();
        PlayToTheEnd(games);
        var (ann, bob) = (games.Players[0], games.Players[1]);
        var streak = bob.Root.gameSessionManager.SpecialStats;
        (streak.main_win_streak_progress, streak.main_win_streak_lost) = (3, true);
        bob.Root.OpenPanel(new WinstreakPanelInfo(static () => { }));

        ann.Results!.Object.Find<Rematch>()!.Ask();
        Press(games, bob, "Alert_Rematch_Confirmation", "Yes");
        Press(games, bob, "streak_keep", "Cancel");
        Press(games, bob, "Alert_Rematch_Confirmation", "Yes");
        Press(games, bob, "streak_keep", "Keep it");
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Results is null));
        Assert.Equal(3, bob.Root.winStreak.Wins);
    }

    static void PlayToTheEnd(LiveGames games)
    {
        games.Shorten(8);
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
        // The loser would have to decide about a lost win streak first, and who has one depends on the results.
        foreach (var player in games.Players) player.Root.gameSessionManager.SpecialStats.main_win_streak_lost = false;
    }

    static void Press(LiveGames games, LiveGames.Player player, string question, string answer)
    {
        games.RunUntil(() => Reads(player, question));
        games.RunFor(1);
        player.Root.Object.Press(answer);
    }

    /// <summary>Presses the grey button for a rematch, which must say why there can't be one.</summary>
    static void AssertReason(LiveGames games, LiveGames.Player player, string text)
    {
        player.Root.ClearPopups();
        games.RunFor(0.5);
        player.Results!.Object.Press("Rematch");
        Assert.Equal(text, Assert.Single(player.Root.popupController.Unanswered).Description.Text);
    }

    static bool Reads(LiveGames.Player player, string text) =>
        player.Root.popupController.Unanswered is [{ Description.Text: var told }] && told == text;
}
