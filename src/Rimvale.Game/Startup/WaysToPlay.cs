namespace Rimvale.Game;

/// <summary>The posters of the ways to play, which the menu's Play button opens. To add a way to play, add its poster here.</summary>
static class WaysToPlay
{
    /// <summary>The name of the poster that is in view first.</summary>
    public const string Duel = "Duel";

    /// <summary>Returns the posters, from left to right.</summary>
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

    /// <summary>Opens the step where the player picks a friend to play against, or the sign-in if the player isn't signed in.</summary>
    public static IEnumerator<Wait> OpenFriends(MainGameHandler game, PlayFlow flow) => FriendsStep.Open(game, flow);

    static Picture PictureOf(MainGameHandler game, GAME_MODE mode) => game.commonCardResourceManager.GetGameTypeIcon(mode);
}
