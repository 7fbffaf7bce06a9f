/*
 * Checks which mood the two portraits show after shots, in a close finish and after the decision.
 * The opponent's portrait is on the left board and the player's on the right. Tests trigger
 * reactions through ShotTeller or PlayerScored, let the match run briefly, and read the moods
 * through Seen.
 */
namespace Rimvale.Match.Tests;

public sealed class PlayerNameBoardTests : IDisposable
{
    readonly SimulatedMatch _match = new(duration: 60);

    public void Dispose() => _match.Dispose();

    /// <summary>
    /// In the first two rows the opponent shoots, so the player's portrait stays calm. In the last
    /// two the player shoots and both react, in opposite ways.
    /// </summary>
    [Theory]
    [InlineData(true, ShotKind.Basket, Mood.Cheer, Mood.Calm)]
    [InlineData(true, ShotKind.RimOut, Mood.Wince, Mood.Calm)]
    [InlineData(false, ShotKind.Clean, Mood.Worry, Mood.Cheer)]
    [InlineData(false, ShotKind.Airball, Mood.Cheer, Mood.Wince)]
    public void The_opponents_portrait_reacts_to_all_shots_and_the_players_portrait_only_to_their_own(
        bool isOpponents, ShotKind kind, Mood opponents, Mood players)
    {
        _match.Begin();
        _match.Driver.ShotTeller.Tell(isOpponents, kind, points: 1);
        _match.RunFor(0.2f);
        Assert.Equal(opponents, Seen(_match.Driver.hudManager.leftPlayerNameBoard));
        Assert.Equal(players, Seen(_match.Driver.hudManager.rightPlayerNameBoard));
    }

    [Fact]
    public void A_close_score_near_the_end_is_suspenseful_and_only_the_winner_cheers()
    {
        _match.Begin();
        _match.RunUntil(() => _match.State.GetTimeLeft() < 11, atMost: 60);
        // The bot's score varies, so the points are computed from its lead to put the player
        // exactly one point ahead. The 100 points added later end the suspense.
        var lead = _match.State.EnemyPlayerState.score - _match.State.LocalPlayerState.score;
        _match.State.PlayerScored(_match.State.LocalPlayerState, lead + 1, animationTime: 0);
        _match.RunFor(0.1f);
        Assert.True(Suspense.IsIn(_match.Driver));
        _match.State.PlayerScored(_match.State.LocalPlayerState, 100, animationTime: 0);
        Assert.False(Suspense.IsIn(_match.Driver));
        _match.RunUntilDecided();
        _match.RunFor(3);
        Assert.Equal(Mood.Wince, Seen(_match.Driver.hudManager.leftPlayerNameBoard));
        Assert.Equal(Mood.Cheer, Seen(_match.Driver.hudManager.rightPlayerNameBoard));
    }

    /// <summary>Returns the mood that a portrait shows. Blinking counts as calm, because calm portraits blink at random.</summary>
    static Mood Seen(PlayerNameBoard board) => board.Mood == Mood.Blink ? Mood.Calm : board.Mood;
}
