using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

/// <summary>The settings for aiming a throw.</summary>
public sealed record AimSettings : Entry
{
    [Wire("usepowerbar")] public bool PowerBar { get; init; } = true;
    [Wire("showforcearrow")] public bool ForceArrow { get; init; }
    [Wire("usecoloredpowerbar")] public bool ColouredPowerBar { get; init; } = true;

    // The length of the aiming path at first, and the seconds after which it begins to grow.
    [Wire("initialaimlengthforballs")] public double FirstLength { get; init; } = 0.25;
    [Wire("aimassistwaittime")] public double GrowsAfter { get; init; } = 0.33;

    /// <summary>A velocity that is added to every throw, as x and y.</summary>
    [Wire("startupvelocity"), Length(2, 2), Range(-40, 40)] public IReadOnlyList<double> StartSpeed { get; init; } = [0, 0];
    [Wire("dragmultiplier"), Range(0.1, 5)] public double Drag { get; init; } = 1.4;
    [Wire("minvelocitylimit")] public double SlowestThrow { get; init; }
    [Wire("maxvelocitylimit")] public double FastestThrow { get; init; } = 20;

    // The throwing speeds at which the power bar is empty and full, and the length of the bar at each of these speeds.
    [Wire("minvelocitymagnitude")] public double BarFrom { get; init; }
    [Wire("maxvelocitymagnitude")] public double BarTo { get; init; } = 20;
    [Wire("minpowerbarlength")] public double ShortestBar { get; init; }
    [Wire("maxpowerbarlength")] public double LongestBar { get; init; } = 3.67;
    [Wire("dragreticlescale")] public double Grip { get; init; } = 0.8;

    internal override void Check(Expect expect)
    {
        expect(SlowestThrow < FastestThrow, "slowestThrow", "must be below the fastest");
        expect(BarFrom < BarTo, "barFrom", "must be below \"barTo\"");
    }
}

/// <summary>The help with aiming that a court or a lesson gives. Numbers that are left out keep the game's defaults.</summary>
public sealed record AimGuide : Coded
{
    [Wire("label")] public string Name => Id;
    [Wire("showaimguide")] public bool Guide { get; init; }
    [Wire("showdragreticle")] public bool Grip { get; init; }
    [Wire("showfailcross")] public bool Cross { get; init; }
    [Wire("movingfailedcross")] public bool MovingCross { get; init; }
    [Wire("showtutorialhand")] public bool Hand { get; init; }
    [Wire("snapintoposition")] public bool Snap { get; init; }

    // The angles of the throws that the drag lesson teaches, in degrees, and how far these throws rise above the hoop, or above the
    // ball if that is higher.
    [Wire("minangle"), Range(0, 90)] public double? FromAngle { get; init; }
    [Wire("maxangle"), Range(0, 90)] public double? ToAngle { get; init; }
    [Wire("minfallheight")] public double? FromHeight { get; init; }
    [Wire("maxfallheight")] public double? ToHeight { get; init; }

    [Wire("reticlesensitivitywhilegreen")] public double? GripWhenGood { get; init; }
    [Wire("checkmarksensitivity")] public double? CheckMark { get; init; }
    [Wire("snapsensitivity")] public double? SnapWithin { get; init; }

    // When the drag lesson is shown: at the start, every time, or after a number of misses until a number of hits.
    [Wire("showslingshotinstructionsatstart")] public bool LessonAtStart { get; init; }
    [Wire("showslingshotinstructionseachtime")] public bool LessonEachTime { get; init; }
    [Wire("showslingshotinstructionsaftermisses")] public bool LessonAfterMisses { get; init; }
    [Wire("nummissedforslingshotinstructions")] public int? Misses { get; init; }
    [Wire("numhitstodismissslingshotinstructions")] public int? Hits { get; init; }

    internal override void Check(Expect expect)
    {
        expect(!(FromAngle >= ToAngle), "fromAngle", "must be below \"toAngle\"");
        expect(!(FromHeight >= ToHeight), "fromHeight", "must be below \"toHeight\"");
    }
}

/// <summary>The moments of the game at which a phone vibrates, with the vibration pattern for each of them.</summary>
public sealed record Haptics : Entry
{
    static readonly string[] Known =
    [
        "aimAssistSnap", "aimAssistTurnGreenNoSnap", "matchStartCountdown", "endOfGameCountDown", "pointsDrained", "pointsVoided",
        "onePointer", "twoPointer", "threePointer", "pointModifier", "pointMultiplier", "cardOrBallUpgraded", "storePurchase",
        "adRewardGranted", "gachaBoxOpening",
    ];

    [Wire("hapticstatus")] public bool On { get; init; } = true;
    public IReadOnlyDictionary<string, HapticsMode> Moments { get; init; } = new Dictionary<string, HapticsMode>();
    [Wire("hapticdata")] public IReadOnlyList<HapticMoment> Data =>
        [.. Moments.Select(moment => new HapticMoment { Moment = moment.Key, Haptic = moment.Value })];

    internal override void Check(Expect expect)
    {
        foreach (var moment in Moments.Keys.Except(Known))
            expect(false, $"moments.{moment}", "isn't a moment at which phones can vibrate");
    }
}

public sealed record HapticMoment : Entry
{
    [Wire("Key")] public required string Moment { get; init; }
    [Wire("DropdownValue")] public HapticsMode Haptic { get; init; }
}
