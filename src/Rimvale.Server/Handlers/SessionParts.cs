namespace Rimvale.Server;

/// <summary>The parts of a player's session. A game reads them all when it starts, and some of them again later.</summary>
static class SessionParts
{
    [GameStateQuery("getTutorialInfo")]
    static TutorialProgress GetTutorialInfo(Player player) => player.tutorial;

    [GameStateQuery("getBallsInfo")]
    static object GetBallsInfo(Player player) => new { player.balls };

    [GameStateQuery("getCardsInfo")]
    static object GetCardsInfo(Player player) => new { player.cards };

    [GameStateQuery("getRewardBoxInfo")]
    static object GetRewardBoxInfo(Player player) => new { player.regularBoxes };

    [GameStateQuery("specialBoxesInfo")]
    static object GetSpecialBoxesInfo(World world, Player player) =>
        // Those of an older server's players come within a second.
        new { specialBoxes = player.specialBoxes is [] ? Player.NewFreeBoxes(world.Game, world.Now) : player.specialBoxes };

    [GameStateQuery("getRoomsInfo")]
    static object GetRoomsInfo(Player player) => new { player.rooms };

    [GameStateQuery("getSpecialStats")]
    static SpecialStats GetSpecialStats(World world, Player player) => RewardVideos.GetToday(world, player);

    [GameStateQuery("getDailyRewards")]
    static object GetDailyRewards(Player player) => new { player.dailyrewards };

    [GameStateQuery("getUserProfile")]
    static PlayerProfile GetUserProfile(Player player) => player.profile;

    [GameStateQuery("getOfferData")]
    static object GetOfferData(Player player) => new { player.offer };

    [GameStateQuery("getQuestsInfo")]
    static object GetQuestsInfo(Player player) => new { player.quest };

    [GameStateQuery("getDecksInfo")]
    static object GetDecksInfo(Player player) => new { player.deck };

    [GameStateQuery("getEventsInfo")]
    static object GetEventsInfo(Player player) => new { player.events };
}
