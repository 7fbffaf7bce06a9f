using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>The hints that players can read while they wait for an opponent.</summary>
public sealed class RVHintManager(List<HintsModel> hints)
{
    public List<HintsModel> Hints { get; } = hints;

    /// <summary>Returns the hints for a court, followed by those for all courts. Both groups are in random order.</summary>
    public List<HintsModel> GetRandomModel(WagerGateWayInfo court, Random random)
    {
        return [.. Shuffled(Hints.FindAll(hint => IsOf(court, hint))), .. Shuffled(Hints.FindAll(static hint => hint.unLockRoom is ""))];

        List<HintsModel> Shuffled(List<HintsModel> some)
        {
            random.Shuffle(CollectionsMarshal.AsSpan(some));
            return some;
        }
    }

    static bool IsOf(WagerGateWayInfo court, HintsModel hint) => hint.unLockRoom.Split('-') is [_, var room, ..] && room == court.ID;
}
