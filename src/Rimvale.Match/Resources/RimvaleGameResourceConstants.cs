/*
 * Links a match's `Court` value to the template that `GamePlayResourceManager` creates for it.
 * `InstantiateCourtPack` asks `PathOf` for the path and loads it; an unlisted value such as
 * `Court.Unknown` gives null, so no court is created. A new court therefore needs both a constant
 * and a case in the switch.
 */
namespace Rimvale.Match;

/// <summary>The paths under which the match's templates are registered.</summary>
public static class RimvaleGameResourceConstants
{
    /// <summary>
    /// These strings are lookup keys: if one differs from the registered path, loading returns null
    /// instead of throwing.
    /// </summary>
    public const string defaultCourtPath = "Prefabs/VFXandTutorial/Courts/DefaultCourt";
    public const string beachCourtPath = "Prefabs/VFXandTutorial/Courts/BeachCourt";
    public const string genericCourtPath = "Prefabs/VFXandTutorial/Courts/GenericCourt";
    public const string nightCourtPath = "Prefabs/VFXandTutorial/Courts/NightCourt";
    public const string airportCourtPath = "Prefabs/VFXandTutorial/Courts/AirportCourt";
    public const string trainStationPath = "Prefabs/VFXandTutorial/Courts/TrainStation";
    public const string junkYardPath = "Prefabs/VFXandTutorial/Courts/JunkYard";
    public const string neonPath = "Prefabs/VFXandTutorial/Courts/Neon";
    public const string roofTopPath = "Prefabs/VFXandTutorial/Courts/Rooftop";
    public const string moonPath = "Prefabs/VFXandTutorial/Courts/Moon";
    /// <summary>
    /// `LoadLightedBall` appends the ball's id directly, so the final slash is needed: "o84" gives
    /// "Art/Rimvale_InGameResources/LightedBalls/o84".
    /// </summary>
    public const string lightedBallsPathPrefix = "Art/Rimvale_InGameResources/LightedBalls/";

    /// <summary>Returns the path of a court's template, or null if the court is unknown.</summary>
    public static string? PathOf(Court court) => court switch
    {
        Court.Default => defaultCourtPath,
        Court.Beach => beachCourtPath,
        Court.Generic => genericCourtPath,
        Court.Night => nightCourtPath,
        Court.Airport => airportCourtPath,
        Court.TrainStation => trainStationPath,
        Court.JunkYard => junkYardPath,
        Court.Neon => neonPath,
        Court.Rooftop => roofTopPath,
        Court.Moon => moonPath,
        _ => null,
    };
}
