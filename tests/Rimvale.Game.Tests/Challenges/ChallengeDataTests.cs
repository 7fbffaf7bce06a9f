/*
 * Checks how challenges are listed, shown, ended and paid out, with a stub in place of the server.
 * The constructor installs a configuration and creates the managers. A test then typically adds a
 * run to the active events, often with a matching entry in the player's profile, and calls
 * StartChallengeTimers, which builds activeChallenges from the two. Time is passed either by
 * running the host or by moving the end of a run into the past.
 */
using System.Text.Json;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class ChallengeDataTests : IDisposable
{
    /// <summary>
    /// In seconds, the unit of ServerTimeStamp and of the start and end of a run.
    /// </summary>
    const long Hour = 3600;

    /// <summary>
    /// Loaded once for the whole class, since xUnit creates a new instance of the class for each
    /// test and would otherwise repeat the work.
    /// </summary>
    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(HostOptions.Headless.ContentFolder + "/config").ToArchive().Zip);

    readonly TestGame _game = new();
    readonly ChallengeMainConfigInfo _challenge;

    public ChallengeDataTests()
    {
        // The round trip through JSON gives each test its own copy, so changes to the
        // configuration don't leak into the next test.
        _game.Root.InstallConfiguration(RG_VDDataHolder.FromJson(Configuration.ToJson()));
        foreach (var court in _game.Root.rgVDDataHolder.itemListInfo.Take(3)) _game.Session.Rooms.Add(new() { room_id = court.ID });
        _game.Root.IntializeAllManagers();
        _challenge = _game.Root.rgVDDataHolder.challengeMainConfigDetails[0];
    }

    /// <summary>
    /// Usable only after the constructor has called IntializeAllManagers.
    /// </summary>
    RV_ChallegeDataManager Challenges => _game.Root.Managers!.rvChallengeDataManager;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The cases at -47 and -49 hours lie on both sides of a limit of two days after the end,
    /// within which 20 points keep a challenge listed and 3 do not. In the last case the run has 5
    /// hours left but is missing from the active events, and then even 20 points don't keep it.
    /// </summary>
    [Theory]
    [InlineData("on", 5, true, 0, true)]
    [InlineData("over, with points to spend", -47, false, 20, true)]
    [InlineData("over, with too few points", -47, false, 3, false)]
    [InlineData("over for too long", -49, false, 20, false)]
    [InlineData("removed before its end", 5, false, 20, false)]
    public void A_challenge_stays_listed_while_it_runs_or_its_points_can_be_spent(
        string what, long hoursLeft, bool isNamed, int points, bool stays)
    {
        var run = new ActiveEventInfo
        {
            challenge_id = _challenge.objectId, unique_id = "run", start_time = 1,
            end_time = _game.Root.serverTimer.ServerTimeStamp + hoursLeft * Hour
        };
        if (isNamed) _game.Root.events.Active.Add(run);
        _game.Session.UserProfile.challenges.Add(ChallengeSessionInfo.Begin(_challenge, run) with { points = points });
        Challenges.StartChallengeTimers();
        // The pattern binds more tightly than the comparison, so this compares stays with whether
        // exactly one challenge is listed. The text names the failing case.
        Assert.True(stays == Challenges.activeChallenges is [_], what);
        // A challenge that is dropped from the list must leave the profile as well.
        Assert.Equal(stays ? 1 : 0, _game.Session.UserProfile.challenges.Count);
    }

    [Fact]
    public void Challenge_points_still_count_if_the_challenge_ends_during_the_match()
    {
        // The stub gives this answer to all requests, both for the start of the match and for its
        // end with 20 points.
        _game.Server.Answer = static _ =>
            (200, """{"data":{"it":{"status":200,"validationResult":true,"matchId":"","cost":0,"points":20}}}""");
        var run = new ActiveEventInfo
        {
            challenge_id = _challenge.objectId, unique_id = "run", start_time = 1, end_time = _game.Root.serverTimer.ServerTimeStamp + Hour
        };
        _game.Root.events.Active.Add(run);
        Challenges.StartChallengeTimers();
        var challenge = Challenges.activeChallenges[0];
        Assert.True(_game.Ask<bool>(answered => Challenges.Play(challenge, isPaidByVideo: false, answered)));

        (run.end_time, challenge.sessionInfo.end_time) = (run.end_time - 2 * Hour, run.end_time - 2 * Hour);
        // The run now ended an hour ago and is no longer active, as if time had run out during the
        // match.
        _game.Root.events.Active.Clear();
        Challenges.StartChallengeTimers();
        // End gets the object from before the list was refreshed, yet its points must show up in
        // the list as it is now.
        Challenges.End(challenge, 20);
        Assert.Equal(20, Assert.Single(Challenges.activeChallenges).sessionInfo.points);
        Assert.True(Challenges.activeChallenges[0].CanShowChallengeItem);
    }

    [Fact]
    public void Challenges_show_the_points_of_a_profile_that_was_downloaded_again()
    {
        var run = new ActiveEventInfo
        {
            challenge_id = _challenge.objectId, unique_id = "run", start_time = 1, end_time = _game.Root.serverTimer.ServerTimeStamp + Hour
        };
        _game.Root.events.Active.Add(run);
        Challenges.StartChallengeTimers();
        // The screen is opened before the profile is replaced, so it has to notice the change by
        // itself.
        var screen = _game.Root.OpenPanel(new ChallengeRewardsViewInfo(Challenges.activeChallenges[0]));
        _game.Host.RunFor(1);
        var profile = new UserProfile { challenges = [ChallengeSessionInfo.Begin(_challenge, run) with { points = 7 }] };
        Assert.True(_game.Root.SessionParts.Read(typeof(UserProfile), JsonSerializer.SerializeToElement(profile)));
        // The entry in the list must use the session data of the new profile, not the object it
        // was created with.
        Assert.Equal(7, Assert.Single(Challenges.activeChallenges).sessionInfo.points);
        _game.Host.RunFor(3);
        Assert.Contains("7", screen.Object.Texts());
    }

    [Fact]
    public void The_list_of_challenges_leaves_out_those_that_are_over_and_their_tickets()
    {
        var end = _game.Root.serverTimer.ServerTimeStamp + Hour;
        foreach (var challenge in _game.Root.rgVDDataHolder.challengeMainConfigDetails.Take(2))
        {
            var run = new ActiveEventInfo
            {
                challenge_id = challenge.objectId, unique_id = $"run {challenge.objectId}", start_time = 1, end_time = end
            };
            _game.Root.events.Active.Add(run);
            _game.Session.UserProfile.challenges.Add(ChallengeSessionInfo.Begin(challenge, run) with { points = 100, free_tickets = 2 });
        }
        Challenges.StartChallengeTimers();
        var (first, second) = (Challenges.activeChallenges[0], Challenges.activeChallenges[1]);
        // With its three prizes claimed, the first challenge has nothing left to spend points on,
        // while the second still has all of its prizes.
        for (var prize = 0; prize < 3; prize++) first.sessionInfo.Claim(first.rulesModel, prize);
        var list = _game.Root.OpenPanel(new ChallegeModeViewHander([first, second]));
        Assert.Equal([true, true, true],
            ((string[])["2", first.mainConfigInfo.challengeName, second.mainConfigInfo.challengeName]).Select(
                list.Object.Texts().Contains));

        // Moves both ends from an hour ahead to an hour ago. The first challenge then disappears,
        // the second stays because its 100 points can still buy prizes, and the tickets shown drop
        // from 2 to 0.
        foreach (var challenge in (ActiveChallengeData[])[first, second]) challenge.timersInfo.end_time -= 2 * Hour;
        Challenges.OnChanged.Listeners!();
        _game.Host.RunFor(0.1f);
        Assert.Equal([true, false, true],
            ((string[])["0", first.mainConfigInfo.challengeName, second.mainConfigInfo.challengeName]).Select(
                list.Object.Texts().Contains));

        for (var prize = 0; prize < 3; prize++) second.sessionInfo.Claim(second.rulesModel, prize);
        Challenges.OnChanged.Listeners!();
        // Now neither challenge has a prize left, and a list with nothing to show closes itself.
        Assert.True(list.IsClosing);
    }

    [Fact]
    public void After_a_challenges_end_its_screen_says_so_and_closes_when_the_last_prize_has_been_seen()
    {
        _game.Server.Answer = static _ =>
            (200, """
                {"data":{"it":{"status":200,"validationResult":true,
                "rewardDetails":"{\"coins\":70,\"cards\":\"\",\"balls\":\"\",\"boxType\":\"\"}"}}}
                """);
        var run = new ActiveEventInfo
        {
            challenge_id = _challenge.objectId, unique_id = "run", start_time = 1, end_time = _game.Root.serverTimer.ServerTimeStamp + 3
        };
        _game.Root.events.Active.Add(run);
        var price = ChallengeRuns.FindRules(_game.Root.rgVDDataHolder, _challenge)!.mileStones[0].milestoneThreshold;
        // Exactly the price of the first prize, so that one can still be bought after the end.
        _game.Session.UserProfile.challenges.Add(ChallengeSessionInfo.Begin(_challenge, run) with { points = price });
        Challenges.StartChallengeTimers();
        var panel = _game.Root.OpenPanel(new ChallengeRewardsViewInfo(Challenges.activeChallenges[0]));
        var over = _game.Root.GetText("challenge_over");
        _game.Host.RunFor(1);
        Assert.DoesNotContain(over, panel.Object.Texts());
        // The run ends after 3 seconds. The check above happens after 1 second, the one below
        // after 5.
        _game.Host.RunFor(4);
        Assert.Contains(over, panel.Object.Texts());

        panel.Object.Press($"{price} pts");
        _game.RunUntil(() => _game.Host.Find<RewardsViewManager>() is not null);
        _game.Host.RunFor(3);
        // Buying the last affordable prize must not close the panel while the rewards are still on
        // view. It may close only after OnClose.
        Assert.False(panel.IsClosing);
        _game.Host.Find<RewardsViewManager>()!.OnClose();
        _game.Host.RunFor(2);
        Assert.True(panel.IsClosing);
    }

    [Fact]
    public void Prizes_can_be_balls_and_the_details_of_a_box_name_no_court()
    {
        _game.Root.events.Active.Add(new()
        {
            challenge_id = _challenge.objectId, unique_id = "run", end_time = _game.Root.serverTimer.ServerTimeStamp + Hour
        });
        Challenges.StartChallengeTimers();
        var challenge = Challenges.activeChallenges[0];
        // Has to be replaced before the panel opens, since the panel shows the prizes it finds
        // then.
        challenge.rulesModel.mileStones[0].completionRewards = [new("oc3-o86", 7)];
        _game.Session.SetMaxUnlockedCourt();
        var panel = _game.Root.OpenPanel(new ChallengeRewardsViewInfo(challenge));
        _game.Host.RunFor(2);
        Assert.Contains("×7", panel.Object.Texts());

        var box = panel.Object.Find("Prize 2/Prize/Touch")!;
        // Half the size of the view is added to turn the world position into the point to tap.
        _game.Host.RunUntil(new SimulatedInput(_game.Host).Tap(box.WorldPosition + View.Size / 2));
        _game.Host.RunFor(1);
        var details = RVPopupCanvas.Of(_game.Host).Object.FindBelow<BoxInfoUIHandler>()!;
        Assert.DoesNotContain(details.Object.Texts(), static text => text.StartsWith("Court", StringComparison.Ordinal));
    }

    [Fact]
    public void Card_details_show_the_level_that_the_card_has_in_the_challenge()
    {
        _game.Root.events.Active.Add(new()
        {
            challenge_id = _challenge.objectId, unique_id = "run", end_time = _game.Root.serverTimer.ServerTimeStamp + Hour
        });
        Challenges.StartChallengeTimers();
        var challenge = _game.Root.OpenPanel(new ChallengeRewardsViewInfo(Challenges.activeChallenges[0]));
        _game.Host.RunFor(2);
        // The card is found by its label, so this relies on the challenge's configuration
        // containing a card of level 4.
        challenge.Object.Press("Level 4");
        _game.Host.RunFor(1);
        var details = RVPopupCanvas.Of(_game.Host).Object.FindBelow<CardInfoPanel>()!;
        Assert.Equal(4, details.ChallengeLevel);
    }

    [Fact]
    public void The_challenge_points_of_an_interrupted_match_are_sent_to_the_server_at_the_next_start()
    {
        // Only the report of a challenge's end gets points back; other requests get the plain
        // answer.
        _game.Server.Answer = static question => (200, question.Body.Contains("onChallengeEnd")
            ? """{"data":{"end":{"status":200,"validationResult":true,"points":52}}}""" : StubServer.Done);
        var run = new ActiveEventInfo { challenge_id = _challenge.objectId, unique_id = "run", end_time = long.MaxValue };
        _game.Root.events.Active.Add(run);
        _game.Session.UserProfile.challenges.Add(ChallengeSessionInfo.Begin(_challenge, run) with { points = 40 });
        // A separate manager notes the points and is then discarded, like a game that stops before
        // the match is over. The manager below has to find the note by itself.
        new RV_ChallegeDataManager([], _game.Root).NotePoints(new(_challenge, run, new()), 12);

        var challenges = new RV_ChallegeDataManager(_game.Root.rgVDDataHolder.challengeMainConfigDetails, _game.Root);
        challenges.StartChallengeTimers();
        // The second call must not send or add the noted points again.
        challenges.StartChallengeTimers();
        // The 40 points of the profile and the 12 noted ones, expected even before the outbox has
        // been waited for.
        Assert.Equal(52, challenges.activeChallenges[0].sessionInfo.points);
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Single(_game.Server.Questions, static question =>
            question.Body.Contains("onChallengeEnd") && question.Body.Contains("points:12"));
    }
}
