/*
 * Gives alerts fixed strings for two purposes: ids that tell their buttons apart, and keys for
 * titles and texts. As constants, the strings are copied into the calling code when it is
 * compiled, so after a value changes, each assembly that uses it must be rebuilt. This part of the
 * class leaves out public and static, which the part with the scene names declares for the whole
 * class. Names must be unique across the parts, and the compiler checks that, but it accepts two
 * constants with equal values, which would make two buttons or texts indistinguishable.
 */
namespace Rimvale.Game;

/// <summary>The ids of the buttons in alerts, the keys of alerts' texts, and some names that players never see.</summary>
partial class RVConstants
{
    // The ids of the buttons. All but Quit are also the keys of the buttons' texts.
    public const string Try_Again = "try_again";
    public const string Cancel = "cancel";
    public const string Yes = "yes";
    public const string Ok = "ok";
    public const string No = "no";
    /// <summary>
    /// "close", "cancel" and "no" are three different ids, so code that handles one of them doesn't
    /// react to the others.
    /// </summary>
    public const string Close = "close";
    public const string RELOAD = "reload";
    public const string UpgradeNow = "upgrade_now";
    public const string Quit = "quit";

    // The keys of titles and texts. Some of these constants have no text, and are only ids or names for analytics.
    public const string Server_Down_Title = "Maintenance Break";
    public const string Special_Offer = "Special_Offer";
    /// <summary>
    /// The full stop at the end is part of the value, and a key without it is a different string.
    /// </summary>
    public const string Please_enter_valid_Gamecode = "Please_enter_valid_Gamecode.";
    public const string Invaild_GameCode = "Invaild_GameCode";
    public const string Creating_Team = "Creating_Team";
    public const string Creating_team_using_coins = "Creating_team_using_coins";
    public const string Tournament_Enrollement = "Tournament_Enrollement";
    public const string CreateNewGameConfirmation = "Alert_Create_New_Game_Confirmation";
    public const string Alert_No_internet = "Alert_No_internet";
    public const string Alert_DoneLater = "Alert_Done_later";
    public const string Alert_Offline = "Alert_Offline";
    /// <summary>
    /// This value is also the beginning of CreateNewGameConfirmation's value, so only a comparison
    /// of the whole string tells the two apart.
    /// </summary>
    public const string Alert_Create_New_Game = "Alert_Create_New_Game";
    /// <summary>
    /// The value isn't the constant's name: a search for the text has to look for
    /// "Alert_Box_Time_Speedup".
    /// </summary>
    public const string Alert_Speedup = "Alert_Box_Time_Speedup";
    public const string Alert_FbLogoutConfirmation = "Alert_Fb_Logout_Confirmation";
    public const string Alert_Survey_Popup = "Alert_Survey_Popup";
    public const string Alert_Want_To_Quit = "Alert_Want_To_Quit";
    public const string Alert_Download_Latest_Version = "Alert_Download_Latest_Game_Rules";
    public const string Alert_Ask_For_Latest_Version = "Alert_Download_Latest_Game_Ask";
    public const string Alert_Update_Available = "Alert_Update_Available";
    public const string Alert_GameStateMismatched = "Alert_Game_State_Mismatched";
    public const string Alert_Error = "Alert_Error";
    public const string Alert_Reset = "Alert_Reset";
    public const string Alert_MaxLimitReached = "Alert_Daily_Offer_Max_limit_reached";
    public const string Alert_EnterName = "Alert_Enter_Name";
    public const string Alert_EnterDescription = "Alert_Enter_Description";
    /// <summary>
    /// Name and value share little more than their prefix, so renaming the constant is harmless,
    /// while changing the value changes the key.
    /// </summary>
    public const string Alert_DeeplinkgCallBackFrom = "Alert_Added_Friend_Deeplinking";
    public const string Alert_YouAreNotEligibleToPlayTheTournament = "Alert_not_eligible_to_play_the_tournament";
    public const string Alert_UnableToDownloadTheGameContent = "Alert_Unable_to_download_game_content";
    public const string Alert_UnableToSave = "Alert_Unable_to_save";
    public const string Alert_MayNotSave = "Alert_May_not_save";
    public const string Alert_DataDamaged = "Alert_Data_damaged";
    public const string Alert_DataRestored = "Alert_Data_restored";
    public const string Alert_SecretLost = "Alert_Secret_lost";
    public const string Alert_ServerNotStarted = "Alert_Server_not_started";
    public const string Alert_DataInUse = "Alert_Data_in_use";
    public const string Alert_WrongKey = "Alert_Wrong_key";
    public const string Alert_ServerTooOld = "Alert_Server_too_old";
    public const string Alert_GameTooOld = "Alert_Game_too_old";
    public const string Alert_UnableToCreateUser = "Alert_Unable_to_create_user";
    public const string Alert_InviteSentSuccessfully = "Alert_Invite_sent_successfully";
    public const string Alert_ErrorRequestCannnotBeSent = "Alert_Error_Request_cannnot_be_sent";
    public const string Alert_Need_More_Trophies = "Alert_Need_More_Trophies";
    public const string Alert_YouDoNotHaveSufficientCardsToDonate = "Alert_Not_Sufficient_Cards_To_Donate";
    public const string Alert_Received_Cards = "Alert_Received_Cards";
    public const string Alert_Cheat_Panel = "Alert_Cheat_Panel";
    public const string Alert_Targeted_Survey = "Alert_Targeted_Survey";
    /// <summary>
    /// The capitals count here: "Alert_SERVER_DOWN" and "Alert_Server_down" would be two keys.
    /// </summary>
    public const string Alert_USER_DETAILS_FAILED = "Alert_USER_DETAILS_FAILED";
    public const string Alert_ADD_USER_FAILED = "Alert_ADD_USER_FAILED";
    public const string Alert_DOWNLOAD_GAMEINFO_FAILED = "Alert_DOWNLOAD_GAMEINFO_FAILED";
    public const string Alert_SERVER_DOWN = "Alert_SERVER_DOWN";
    /// <summary>
    /// Lower case like the button ids, so it doesn't equal "Alert", nor is it the prefix of the
    /// keys above.
    /// </summary>
    public const string Alert = "alert";
}
