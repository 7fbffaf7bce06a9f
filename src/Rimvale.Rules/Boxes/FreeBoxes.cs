using System.Globalization;

namespace Rimvale.Rules;

/// <summary>
/// The free boxes. They fill one after the other. If all are full, the next one only begins to fill after the player has opened one. Only
/// the first box has a start time, the others have "0".
/// </summary>
public static class FreeBoxes
{
    /// <summary>The slot number of the first free box.</summary>
    public const int FirstSlot = 5;

    /// <summary>Returns a new free box, which isn't filled yet.</summary>
    public static BoxesSessionInfo New(RG_VDDataHolder game)
    {
        var (values, type) = (game.RGMasterValues, Codes.GetSecondPartOfCodeSeperatedByDash(game.RGMasterValues.spcialBoxType));
        var duration = values.specialBoxDuration > 0
            ? values.specialBoxDuration
            : game.rewardBoxTypes.Find(known => known.code == type)?.unlockDuration ?? 0;
        return new() { box_type = type, unlock_duration = duration.ToString(CultureInfo.InvariantCulture) };
    }

    /// <summary>Returns the time at which the free box at an index is full, in seconds of the server's time.</summary>
    public static long GetEnd(IReadOnlyList<BoxesSessionInfo> boxes, int place) =>
        Numbers.Read(boxes is [var first, ..] ? first.start_time : "")
        + boxes.Take(place + 1).Sum(static box => Numbers.Read(box.unlock_duration));

    /// <summary>Removes a box that was opened, and adds the next one at the end.</summary>
    public static void Replace(List<BoxesSessionInfo> boxes, int place, BoxesSessionInfo next, long now)
    {
        var left = boxes.Count > 1 ? boxes[place == 0 ? 1 : 0] : null;
        var end = left is null ? 0 : GetEnd(boxes, boxes.IndexOf(left));
        boxes.RemoveAt(place);
        boxes.Add(next);
        // The new box begins to fill when the other box is full. If that box is already full, the new one begins now.
        var start = left is null ? now : Math.Max(end, now) - Numbers.Read(left.unlock_duration);
        Number(boxes, start);
    }

    /// <summary>Sets the slot numbers of all boxes, and the start time of the first one.</summary>
    public static void Number(List<BoxesSessionInfo> boxes, long start)
    {
        for (var i = 0; i < boxes.Count; i++)
        {
            boxes[i].slot_number = (FirstSlot + i).ToString(CultureInfo.InvariantCulture);
            boxes[i].start_time = i == 0 ? start.ToString(CultureInfo.InvariantCulture) : "0";
        }
    }
}
