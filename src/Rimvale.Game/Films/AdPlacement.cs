namespace Rimvale.Game;

/// <summary>Where videos are offered, and between which screens they play by themselves.</summary>
public enum AdPlacement
{
    None,
    MainMenu,
    StoreCoins,
    StoreGems,
    CourtFreeEntry,
    OnGameLost,
    OnGameWon,
    ReduceBoxTime,
    OfferWall,
    OnNameChange,
    DailyCalendar,
    OnChallenge,
    OnQuestClose,
    OnModeSelectToHome,
    OnSettingsClose,
    OnMatchMakeCancel,
    OnResourcePopupClose,
    OnGameOver,
    adCourtEntryMainMenu,
}

/// <summary>How far a video came, for analytics.</summary>
public enum AD_STATUS { NONE, AS_STARTED, AD_ENDED, AD_NOT_AVAILABLE, OFFER_WALL, AD_SKIPPED }
