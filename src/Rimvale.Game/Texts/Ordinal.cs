namespace Rimvale.Game;

/// <summary>The text form of a rank as an ordinal number: 1st, 2nd, 3rd, 4th.</summary>
static class Ordinal
{
    public static string Write(Host host, long place) => new Wording(
        (place % 100 is 11 or 12 or 13 ? 0 : place % 10) switch
        {
            1 => "profile_place_1",
            2 => "profile_place_2",
            3 => "profile_place_3",
            _ => "profile_place_other",
        },
        Parameter: place).In(LocalizationManager.Of(host));
}
