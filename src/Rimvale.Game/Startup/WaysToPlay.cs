namespace Rimvale.Game;

/// <summary>What hangs behind Play, from left to right. A new way to play is a line here.</summary>
static class WaysToPlay
{
    /// <summary>The one that the player sees first.</summary>
    public const string Duel = "Duel";

    public static IEnumerable<Poster> Of(MainGameHandler game, PlayFlow flow) =>
    [
        .. SpecialEventPosters.Of(game),
        .. ChallengePosters.Of(game),
        .. TournamentPoster.Of(game),
        new(Duel, PictureOf(game, GAME_MODE.ONE_VS_ONE), "play_1v1", static () => new("play_1v1_about"), flow.OnClickOneVsOne)
        {
            LoadNext = () => WagerGateWayPanel.LoadArt(game),
        },
        new("Friends", PictureOf(game, GAME_MODE.PLAY_VS_FRIENDS), "vs_friends",
            static () => new("vs_friends_about"), flow.OnClickVsFriends),
    ];

    /// <summary>Leads to the player's friends.</summary>
    public static IEnumerator<Wait> OpenFriends(MainGameHandler game, PlayFlow flow) => FriendsStep.Open(game, flow);

    static Picture PictureOf(MainGameHandler game, GAME_MODE mode) => game.commonCardResourceManager.GetGameTypeIcon(mode);
}
