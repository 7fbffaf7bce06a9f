namespace Rimvale.Game;

/// <summary>The bots that the player has met. A bot that returns has about as many trophies as after the last match.</summary>
sealed class MetOpponents(Settings settings)
{
    const string Last = "LastOpponent";
    const int FewestTrophies = 2;

    // The maximum difference between the trophies of the player and of a bot: Apart at their first match, FurthestApart at later ones.
    const int Apart = 20;
    const int FurthestApart = 60;

    // The range in which a bot's trophies change between two meetings, as if it had played against others.
    const int LostSince = -6;
    const int WonSince = 12;

    /// <summary>Whether this is the last bot that the player has met.</summary>
    public bool IsLast(string name) => settings.GetText(Last) == name;

    /// <summary>Returns how many trophies a bot has before the match.</summary>
    /// <param name="own">The player's trophies.</param>
    public int GetTrophies(string name, long own, Random random)
    {
        var known = settings.GetInt(Key(name));
        var trophies = known == 0
            ? own + random.Next(-Apart, Apart)
            : Math.Clamp(known + random.Next(LostSince, WonSince), own - FurthestApart, own + FurthestApart);
        return (int)Math.Max(FewestTrophies, trophies);
    }

    /// <summary>Saves a bot as the last one that the player has met, with the trophies that it has after the match.</summary>
    public void Remember(string name, long trophies)
    {
        settings.Set(Last, name);
        settings.Set(Key(name), (int)trophies);
    }

    static string Key(string name) => $"TrophiesOf{name}";
}
