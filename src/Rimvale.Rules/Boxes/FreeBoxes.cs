using System.Globalization;

namespace Rimvale.Rules;

/// <summary>
/// The free boxes. They fill one after the other, and when all have, nothing goes on until one is opened. The first of them has the time at
/// which it began, the others have "0".
/// </summary>
public static class FreeBoxes
{
    /// <summary>The number of the first one.</summary>
    public const int FirstSlot = 5;

    /// <summary>A box that has yet to fill.</summary>
    public static BoxesSessionInfo New(RG_VDDataHolder game)
    {
        var (values, type) = (game.RGMasterValues, Codes.GetSecondPartOfCodeSeperatedByDash(game.RGMasterValues.spcialBoxType));
        var duration = values.specialBoxDuration > 0
            ? values.specialBoxDuration
            : game.rewardBoxTypes.Find(known => known.code == type)?.unlockDuration ?? 0;
        return new() { box_type = type, unlock_duration = duration.ToString(CultureInfo.InvariantCulture) };
    }

    /// <summary>When the box at a place is full, in seconds of the server's time.</summary>
    public static long GetEnd(IReadOnlyList<BoxesSessionInfo> boxes, int place) =>
        Numbers.Read(boxes is [var first, ..] ? first.start_time : "")
        + boxes.Take(place + 1).Sum(static box => Numbers.Read(box.unlock_duration));

    /// <summary>Takes a box away that was opened, and puts another one at the end.</summary>
    public static void Replace(List<BoxesSessionInfo> boxes, int place, BoxesSessionInfo next, long now)
    {
        var left = boxes.Count > 1 ? boxes[place == 0 ? 1 : 0] : null;
        var end = left is null ? 0 : GetEnd(boxes, boxes.IndexOf(left));
        boxes.RemoveAt(place);
        boxes.Add(next);
        // The next one begins when the one that is left is full, but not before there was room for it.
        var start = left is null ? now : Math.Max(end, now) - Numbers.Read(left.unlock_duration);
        Number(boxes, start);
    }

    /// <summary>Gives the boxes their numbers, and the first one its start.</summary>
    public static void Number(List<BoxesSessionInfo> boxes, long start)
    {
        for (var i = 0; i < boxes.Count; i++)
        {
            boxes[i].slot_number = (FirstSlot + i).ToString(CultureInfo.InvariantCulture);
            boxes[i].start_time = i == 0 ? start.ToString(CultureInfo.InvariantCulture) : "0";
        }
    }
}
