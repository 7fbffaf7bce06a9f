namespace Rimvale.Game;

/// <summary>A small plate for a qualifying day. Today's plate is green. A day on which the player failed to qualify has a cross.</summary>
sealed class DayPlate : Component, IUIParent
{
    readonly Dictionary<string, Sprite> _looks = [];
    Sprite _cross = null!;

    /// <param name="day">The number of the day, from 0.</param>
    public static DayPlate Build(IUIParent on, int day, float size)
    {
        var plate = on.Part($"Day{day + 1}", size, 60).Object.Add(new DayPlate());
        foreach (var look in (string[])["dusk", "mist", "leaf"]) plate._looks.Add(look, plate.Picture($"kit/tile-{look}").Filling());
        plate.Text($"{day + 1}", TextStyles.Heading with { Size = 30 }).Sized(size, 44).At(0, 3);
        plate._cross = plate.Picture("icons/cross", 44, 44).At(0, 3);
        plate._cross.Color = Palette.Berry;
        return plate;
    }

    public void Show(TournamentTimers timers, int day, TournamentInfo info, long now)
    {
        var round = timers.Rounds[day];
        var current = now >= round.roundEnd ? "mist" : now > round.roundStart ? "leaf" : "dusk";
        foreach (var (look, sprite) in _looks) sprite.Object.IsOn = look == current;
        _cross.Object.IsOn = info.HasLost(timers, day);
    }
}
