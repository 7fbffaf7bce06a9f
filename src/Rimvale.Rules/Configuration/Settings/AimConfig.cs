/*
 * Turns two kinds of configuration entry into typed aiming settings: the general ones and the
 * variants of the aim guide. Each record carries two sets of defaults. The property initializers
 * apply when an instance is created without an entry, while the static Read methods name their own
 * fallback for each key and so replace nearly all the initial values. Changing a default in one
 * place therefore leaves the other as it was. The two Read methods don't depend on each other and
 * share no state.
 */
using System.Numerics;

namespace Rimvale.Rules;

/// <summary>
/// The settings for aiming. The defaults of these properties are for a game without a loaded configuration. Keys that are missing in a
/// configuration can have other defaults.
/// </summary>
public sealed record AimConfig
{
    public bool usePowerBar { get; set; } = true;
    public bool showForceArrow { get; set; }
    public float initialAimLengthForBalls { get; set; } = 0.25f;
    /// <summary>
    /// Has no fallback of its own in Read: it stays (0, 0) unless the entry gives a text that isn't
    /// empty.
    /// </summary>
    public Vector2 startUpVelocity { get; set; }
    public float dragMultiplier { get; set; } = 1.4f;
    public float aimAssistWaitTime { get; set; }
    public float minVelocityLimit { get; set; }
    /// <summary>
    /// Without a configuration the limit is 20, but an entry that lacks the key gives 40, so the
    /// two cases aim differently.
    /// </summary>
    public float maxVelocityLimit { get; set; } = 20;
    public float minVelocityMagnitude { get; set; }
    public float minPowerBarLength { get; set; }
    public float maxVelocityMagnitude { get; set; } = 20;
    public float maxPowerBarLength { get; set; } = 3.67f;
    public bool useColoredPowerBar { get; set; }
    public float dragReticleScale { get; set; } = 0.8f;

    /// <summary>
    /// Builds the record in two steps: first the keys that map to one value each, then the start
    /// velocity, which has to be split into two numbers.
    /// </summary>
    internal static AimConfig Read(ConfigEntry aim)
    {
        // Several fallbacks here differ from the initializers on purpose of the two cases: for
        // example, dragMultiplier becomes 1 instead of 1.4, and maxPowerBarLength 2.75 instead of
        // 3.67.
        var config = new AimConfig
        {
            usePowerBar = aim.Defaulted("usepowerbar", false),
            showForceArrow = aim.Defaulted("showforcearrow", true),
            initialAimLengthForBalls = aim.Optional("initialaimlengthforballs", 0.25f),
            dragMultiplier = aim.Optional("dragmultiplier", 1f),
            aimAssistWaitTime = aim.Optional("aimassistwaittime", 0.33f),
            minVelocityLimit = aim.Optional("minvelocitylimit", 0f),
            maxVelocityLimit = aim.Optional("maxvelocitylimit", 40f),
            minVelocityMagnitude = aim.Optional("minvelocitymagnitude", 1.75f),
            minPowerBarLength = aim.Optional("minpowerbarlength", 0.01f),
            maxVelocityMagnitude = aim.Optional("maxvelocitymagnitude", 20f),
            maxPowerBarLength = aim.Optional("maxpowerbarlength", 2.75f),
            useColoredPowerBar = aim.Defaulted("usecoloredpowerbar", false),
            dragReticleScale = aim.Optional("dragreticlescale", 1f),
        };
        // A missing or empty text skips the parsing, so only a text with content can fail on its
        // form.
        if (aim.Optional("startupvelocity", "") is { Length: > 0 } velocity)
        {
            // Needs at least two numbers and ignores further ones: "1.5,2,9" gives (1.5, 2), while
            // "3" has no second number and throws.
            config.startUpVelocity = aim.Numbers<float>("startupvelocity", velocity) is [var x, var y, ..]
                ? new(x, y)
                : throw aim.Error("startupvelocity", "must be of the form x,y");
        }
        return config;
    }
}

/// <summary>
/// A variant of the aim guide. As in <see cref="AimConfig"/>, the defaults of these properties are for a game without a configuration.
/// </summary>
public sealed record AimGuideConfig
{
    /// <summary>
    /// Holds the qualified code that Read builds, not the bare one from the entry.
    /// </summary>
    public string code { get; set; } = "";
    public bool showDragReticle { get; set; }
    public bool showAimGuide { get; set; } = true;
    public bool showFailCross { get; set; } = true;
    public bool movingFailedCross { get; set; } = true;
    public float minAngle { get; set; }
    public float maxAngle { get; set; } = 62;
    public float reticleSensitivityWhileGreen { get; set; } = 0.3f;
    public bool showTutorialHand { get; set; } = true;

    public bool snapIntoPosition { get; set; } = true;
    public float checkMarkSensitivity { get; set; } = 0.4f;
    public float snapSensitivity { get; set; } = 0.3f;
    public float minFallHeight { get; set; } = 4;
    public float maxFallHeight { get; set; } = 4.1f;
    public bool showSlingShotInstructionsAfterMisses { get; set; }
    /// <summary>
    /// The initial value is 5 misses, but an entry without the key gives 3.
    /// </summary>
    public int numMissedForSlingShotInstructions { get; set; } = 5;
    public int numHitsToDismissSlingShotInstructions { get; set; } = 1;
    public bool showSlingShotInstructionsAtStart { get; set; }
    public bool showSlingShotInstructionsEachTime { get; set; } = true;

    /// <summary>
    /// Reads each key independently. An entry without a code gets an empty one instead of a prefix
    /// with nothing behind it; the code "7" becomes the AIM_GUIDE_CONFIG prefix followed by "-7".
    /// Six fallbacks differ from the initializers: showTutorialHand, checkMarkSensitivity (0.2
    /// instead of 0.4), numMissedForSlingShotInstructions, and the three switches for when
    /// slingshot instructions appear.
    /// </summary>
    internal static AimGuideConfig Read(ConfigEntry guide) => new()
    {
        code = guide.Has("code") ? $"{VDConstants.AIM_GUIDE_CONFIG}-{guide.Required("code")}" : "",
        showDragReticle = guide.Defaulted("showdragreticle", false),
        showAimGuide = guide.Defaulted("showaimguide", true),
        showFailCross = guide.Defaulted("showfailcross", true),
        movingFailedCross = guide.Defaulted("movingfailedcross", true),
        minAngle = guide.Defaulted("minangle", 0f),
        maxAngle = guide.Defaulted("maxangle", 62f),
        reticleSensitivityWhileGreen = guide.Defaulted("reticlesensitivitywhilegreen", 0.3f),
        showTutorialHand = guide.Defaulted("showtutorialhand", false),
        snapIntoPosition = guide.Defaulted("snapintoposition", true),
        checkMarkSensitivity = guide.Defaulted("checkmarksensitivity", 0.2f),
        snapSensitivity = guide.Defaulted("snapsensitivity", 0.3f),
        minFallHeight = guide.Defaulted("minfallheight", 4f),
        maxFallHeight = guide.Defaulted("maxfallheight", 4.1f),
        showSlingShotInstructionsAfterMisses = guide.Defaulted("showslingshotinstructionsaftermisses", true),
        numMissedForSlingShotInstructions = guide.Defaulted("nummissedforslingshotinstructions", 3),
        numHitsToDismissSlingShotInstructions = guide.Defaulted("numhitstodismissslingshotinstructions", 1),
        showSlingShotInstructionsAtStart = guide.Defaulted("showslingshotinstructionsatstart", true),
        showSlingShotInstructionsEachTime = guide.Defaulted("showslingshotinstructionseachtime", false),
    };
}
