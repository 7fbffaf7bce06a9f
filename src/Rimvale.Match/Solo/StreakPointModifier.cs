namespace Rimvale.Match;

/// <summary>The bonus for hits in a row: points that the next hit gets in addition, or a factor.</summary>
/// <param name="isValid">Whether there is a bonus.</param>
public readonly record struct StreakPointModifier(int amount, bool isMult, bool isValid)
{
    public int Apply(int points) => !isValid ? points : isMult ? points * amount : points + amount;

    /// <summary>
    /// Returns the bonus for the next hit after a number of hits in a row. If the streak is longer than the configured table, the last
    /// bonus is kept.
    /// </summary>
    public static StreakPointModifier Find(SinglePlayerRulesModel rules, int streak, StreakPointModifier last)
    {
        var (added, factors) = (rules.pointModifiers, rules.pointMultipliers);
        if (streak >= added.Count && streak >= factors.Count) return last;
        if (streak < added.Count && added[streak] > 0) return new(added[streak], isMult: false, isValid: true);
        if (streak < factors.Count) return new(factors[streak], isMult: true, isValid: factors[streak] > 0);
        return new(added[streak], isMult: false, isValid: false);
    }
}
