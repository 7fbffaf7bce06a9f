/*
 * Maps moments of the game to vibration patterns, starting from built-in choices that a
 * configuration entry can override one by one. Read takes the on/off switch and then passes each
 * row of the entry's table to AddConfigItem, which turns the number into a pattern and stores it
 * in the property that the key names. Bad numbers and unknown keys are reported to the debug
 * output and don't stop the reading.
 */
using System.Diagnostics;

namespace Rimvale.Rules;

/// <summary>The vibration patterns that a device can play.</summary>
public enum HapticsMode
{
    /// <summary>
    /// The order matters: configuration rows give a pattern by its number, from 0 for None to 7 for
    /// ImpactHeavy. Inserting or moving a name would change what existing rows select.
    /// </summary>
    None, SelectionChanged, NotificationSuccess, NotificationWarning, NotificationError, ImpactLight, ImpactMedium, ImpactHeavy,
}

/// <summary>Whether haptics are enabled, and the vibration pattern for each moment of the game.</summary>
public sealed record HapticsConfigModel
{
    public bool hapticsStatus { get; set; }
    public HapticsMode aimAssistSnap { get; set; } = HapticsMode.NotificationSuccess;
    public HapticsMode aimAssistTurnGreenNoSnap { get; set; } = HapticsMode.ImpactLight;
    public HapticsMode matchStartCountdown { get; set; } = HapticsMode.ImpactLight;
    public HapticsMode endOfGameCountDown { get; set; } = HapticsMode.ImpactMedium;
    /// <summary>
    /// Without an initializer this is None, the enum's zero value, so the moment has no vibration
    /// unless a row sets one.
    /// </summary>
    public HapticsMode pointsDrained { get; set; }
    public HapticsMode pointsVoided { get; set; } = HapticsMode.ImpactMedium;
    public HapticsMode onePointer { get; set; } = HapticsMode.ImpactLight;
    public HapticsMode twoPointer { get; set; } = HapticsMode.ImpactMedium;
    public HapticsMode threePointer { get; set; } = HapticsMode.ImpactHeavy;
    public HapticsMode pointModifier { get; set; } = HapticsMode.ImpactMedium;
    public HapticsMode pointMultiplier { get; set; } = HapticsMode.ImpactHeavy;
    public HapticsMode cardOrBallUpgraded { get; set; } = HapticsMode.NotificationSuccess;
    public HapticsMode storePurchase { get; set; } = HapticsMode.NotificationSuccess;
    public HapticsMode adRewardGranted { get; set; } = HapticsMode.NotificationSuccess;
    public HapticsMode gachaBoxOpening { get; set; } = HapticsMode.ImpactLight;

    /// <summary>
    /// Moments without a row keep their initial patterns, so a partial table is enough. The rows
    /// are read even if haptics are disabled.
    /// </summary>
    internal static HapticsConfigModel Read(ConfigEntry entity)
    {
        var model = new HapticsConfigModel { hapticsStatus = entity.Defaulted("hapticstatus", false) };
        // Rows apply in order, so the last one wins if a key repeats. A row without a
        // DropdownValue counts as 0 and sets None.
        foreach (var moment in entity.Rows("hapticdata"))
            model.AddConfigItem(moment.Text("Key"), moment.Defaulted("DropdownValue", 0));
        return model;
    }

    /// <summary>Sets the vibration pattern for a moment of the game, which is given by its key.</summary>
    public void AddConfigItem(string? key, int dropdownValue)
    {
        // The cast accepts any int, even one that no pattern has, hence the check that follows.
        var mode = (HapticsMode)dropdownValue;
        if (!Enum.IsDefined(mode))
        {
            Debug.WriteLine($"Haptics config dropdown value out of range: {key}, {dropdownValue}");
            // Replaces the initial pattern too: "onePointer" with 9 ends as None, not as
            // ImpactLight.
            mode = HapticsMode.None;
        }
        // The property names double as the configuration keys, with exact case, so renaming a
        // property also changes the key that it accepts. A new moment needs a case here to be
        // configurable.
        switch (key)
        {
            case nameof(aimAssistSnap): aimAssistSnap = mode; break;
            case nameof(aimAssistTurnGreenNoSnap): aimAssistTurnGreenNoSnap = mode; break;
            case nameof(matchStartCountdown): matchStartCountdown = mode; break;
            case nameof(endOfGameCountDown): endOfGameCountDown = mode; break;
            case nameof(pointsDrained): pointsDrained = mode; break;
            case nameof(pointsVoided): pointsVoided = mode; break;
            case nameof(onePointer): onePointer = mode; break;
            case nameof(twoPointer): twoPointer = mode; break;
            case nameof(threePointer): threePointer = mode; break;
            case nameof(pointModifier): pointModifier = mode; break;
            case nameof(pointMultiplier): pointMultiplier = mode; break;
            case nameof(cardOrBallUpgraded): cardOrBallUpgraded = mode; break;
            case nameof(storePurchase): storePurchase = mode; break;
            case nameof(adRewardGranted): adRewardGranted = mode; break;
            case nameof(gachaBoxOpening): gachaBoxOpening = mode; break;
            // A null key also ends here, and no property changes.
            default: Debug.WriteLine($"Invalid haptics config item key: {key}"); break;
        }
    }
}
