namespace Rimvale.Game;

/// <summary>The simulated opponents whom the player has met. Who comes again has about the trophies that they left with.</summary>
sealed class MetOpponents(Settings settings)
{
    const string Last = "LastOpponent";
    const int FewestTrophies = 2;

    /// <summary>How far from the player's a stranger's trophies lie, and how far somebody's whom the player has outgrown.</summary>
    const int Apart = 20;
    const int FurthestApart = 60;

    // What others may have lost and won of them meanwhile.
    const int LostSince = -6;
    const int WonSince = 12;

    /// <summary>Whether the player's last match was against them.</summary>
    public bool IsLast(string name) => settings.GetText(Last) == name;

    /// <summary>The trophies with which somebody comes.</summary>
    public int GetTrophies(string name, long own, Random random)
    {
        var known = settings.GetInt(Key(name));
        var trophies = known == 0
            ? own + random.Next(-Apart, Apart)
            : Math.Clamp(known + random.Next(LostSince, WonSince), own - FurthestApart, own + FurthestApart);
        return (int)Math.Max(FewestTrophies, trophies);
    }

    /// <summary>Notes with how many trophies they left.</summary>
    public void Remember(string name, long trophies)
    {
        settings.Set(Last, name);
        settings.Set(Key(name), (int)trophies);
    }

    static string Key(string name) => $"TrophiesOf{name}";
}
