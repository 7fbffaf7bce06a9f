namespace Rimvale.Game;

/// <summary>
/// The names of screens and panels. The game uses them to remember which one the player is on. Only DeepLink is a title of alerts instead.
/// </summary>
partial class RVConstants
{
    public const string Home_Screen = "HomeScreen";
    public const string GatchRewards_screen = "GatchaRewardsScreen";
    public const string QuestRewards_screen = "QuestRewardsScreen";
    public const string Quest_Panel = "Quest_Panel";
    public const string BoxInfoPanel = "BoxInfoPanel";
    public const string MemberProfilePanel = "MemberProfileScreen";
    public const string StorePanel = "StorePanel";
    public const string LeaderBoardPanel = "LeaderBoardPanel";
    public const string TournamentPanel = "TournamentPanel";
    public const string CardBallPanel = "Ball_Card_Collection";
    public const string TeamPanel = "TeamPanel";
    public const string WinstreakPanel = "WinStreakPanel";
    public const string DeepLink = "DeepLink";
    public const string CardInfoPanel = "CardInfo";
    public const string BallInfoPanel = "BallInfo";
    public const string DailyCalendarPanel = "DailyCalendarPanel";
}
