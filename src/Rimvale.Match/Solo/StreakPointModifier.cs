namespace Rimvale.Match;

/// <summary>What hits in a row add to the next one, or multiply it by.</summary>
/// <param name="isValid">Whether it changes anything.</param>
public readonly record struct StreakPointModifier(int amount, bool isMult, bool isValid)
{
    public int Apply(int points) => !isValid ? points : isMult ? points * amount : points + amount;

    /// <summary>What a hit gains after so many in a row. A streak that is longer than its table keeps the last gain.</summary>
    public static StreakPointModifier Find(SinglePlayerRulesModel rules, int streak, StreakPointModifier last)
    {
        var (added, factors) = (rules.pointModifiers, rules.pointMultipliers);
        if (streak >= added.Count && streak >= factors.Count) return last;
        if (streak < added.Count && added[streak] > 0) return new(added[streak], isMult: false, isValid: true);
        if (streak < factors.Count) return new(factors[streak], isMult: true, isValid: factors[streak] > 0);
        return new(added[streak], isMult: false, isValid: false);
    }
}
