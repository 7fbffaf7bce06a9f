namespace Rimvale.Game.Tests;

/// <summary>A player who has several kinds of unclaimed prizes, and is away for a long time or leaves the game open.</summary>
public sealed class LongAbsenceTests : IDisposable
{
    readonly ServedGame _served = new();

    public static TheoryData<int, string> Cases => new(
        from days in (int[])[1, 9, 40, 400]
        from place in (string[])["own server", "shared server", "left open"]
        select (days, place));

    MainGameHandler Root => _served.Root;

    public void Dispose() => _served.Dispose();

    [Theory]
    [MemberData(nameof(Cases))]
    public void Unclaimed_prizes_can_still_be_claimed_after_a_long_absence(int days, string place)
    {
        // Begin on the last evening of an event with matches against other players.
        _served.Pass(new DateTimeOffset(2027, 1, 14, 20, 0, 0, TimeSpan.Zero) - _served.Now);
        var events = Root.specialEventsManager!;
        var duels = events.RunningEvents.First(static streak => streak.IsAgainstOthers);
        Assert.True(_served.Game.Ask<bool>(answered => events.Join(duels, answered)));
        for (var win = 0; win < duels.mileStones[0].milestoneNumber; win++)
        {
            var court = RGStreak.MakeCourt(Root.rgVDDataHolder.itemListInfo[0]);
            _served.Play(hasWon: true, new MatchPreparation(Root).PrepareDuel(court, events.GetGameStartParametersForKey(duels.code!)));
        }
        Assert.True(Root.Calendar.Today.CanClaim);
        Assert.True(Root.quests.ReadyToClaim > 0);
        List<OwedFor> expected = [OwedFor.Day, OwedFor.Quest, OwedFor.Event];
        if (Root.winStreak.Prize is not null) expected.Add(OwedFor.WinStreak);

        if (place == "own server") _served.RestartServer(TimeSpan.FromDays(days) + TimeSpan.FromHours(8));
        else
        {
            if (place == "shared server") _served.Leave();
            for (var part = 0; part < 8; part++) _served.Pass(TimeSpan.FromDays(days / 8.0) + TimeSpan.FromHours(1));
        }
        // A game that stays open requests the unclaimed prizes by itself.
        _served.Game.RunUntil(() => expected.TrueForAll(reason => Root.OwedRewards.Waiting.Any(prize => prize.reason == reason)));
        Assert.True(Root.OwedRewards.HasNews);
        var coins = _served.Game.Session.HudInfo.coins;
        Assert.True(_served.Game.Ask<bool>(Root.OwedRewards.Claim));
        Assert.True(_served.Game.Session.HudInfo.coins > coins);
    }
}
