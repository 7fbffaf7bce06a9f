using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

/// <summary>A court as the player chooses it: what it costs, what it pays and what it unlocks.</summary>
public sealed record Court : Coded
{
    [Wire("categoryCode")] public string Group => GroupCode;
    [Wire("roomName"), Wire("label")] public required string Name { get; init; }
    [Wire("roomIndex")] public int Number => Position;

    [Wire("unlocksTrophies")] public required int Trophies { get; init; }
    [Wire("entryCost")] public required int Fee { get; init; }
    [Wire("winAmount")] public int Pot => 2 * Fee;
    [Wire("winTrophies")] public required int Win { get; init; }
    [Wire("looseTrophies")] public required int Loss { get; init; }

    /// <summary>The maximum number of trophies that a player can earn on this court.</summary>
    [Wire("maxTrophies")] public required int Cap { get; init; }

    [Wire("gametimer")] public required TimeSpan Time { get; init; }
    [Wire("boxes"), Length(1, 10)] public required IReadOnlyList<Ref<Box>> Boxes { get; init; }
    [Wire("boxCycle")] public required Ref<BoxCycle> BoxCycle { get; init; }

    /// <summary>The cards and balls that players can find from this court on.</summary>
    [Wire("cardUnlocks")] public required IReadOnlyList<Ref<Item>> Unlocks { get; init; }
    [Wire("courtId")] public required Ref<Stage> Stage { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Time > TimeSpan.Zero, "time", "must be longer than 0");
        expect(Win > 0 && Cap >= Win, "cap", "must allow at least one win");
        expect(Boxes.Select(box => box.Id).ToHashSet().SetEquals(BoxCycle.Value.Boxes.Select(box => box.Id)),
            "boxes", $"must be those of the cycle \"{BoxCycle}\"");
    }
}

/// <summary>The boxes that players get for wins on a court, one after the other. After the last one, the first one follows again.</summary>
public sealed record BoxCycle : Coded
{
    [Wire("cycleList", Bare = true), Length(1, 100)] public required IReadOnlyList<Ref<Box>> Boxes { get; init; }

    /// <summary>How long a player's first boxes from this cycle take to open. Later boxes take the usual time of their type.</summary>
    [Wire("firstDurations")] public IReadOnlyList<TimeSpan> FirstOpenIn { get; init; } = [];

    internal override void Check(Expect expect)
    {
        expect(FirstOpenIn.All(static time => time > TimeSpan.Zero), "firstOpenIn", "must all be longer than 0");
        foreach (var box in Boxes)
            expect(box.Value.OpensIn > TimeSpan.Zero, "boxes", $"contain \"{box}\", which has no duration for opening");
    }
}

/// <summary>The place where a match is played. It decides what the match looks like and where balls appear.</summary>
public sealed record Stage : Coded
{
    /// <summary>The name of the folder with the stage's images.</summary>
    [Wire("assetBundleName")] public required string Scenery { get; init; }
    [Wire("courtType")] public CourtKind Kind { get; init; } = CourtKind.Default;

    // The lowest and the greatest height at which balls appear in zones for which Spawns has no rectangle.
    [Wire("minspawny"), Range(-2.6, 2.9)] public double Lowest { get; init; } = -2.6;
    [Wire("maxspawny"), Range(-2.6, 2.9)] public double Highest { get; init; } = 2.9;
    [Wire("hoopscale"), Range(0.5, 2)] public double HoopScale { get; init; } = 1;
    [Wire("courtparameterid")] public Ref<Hoop>? Hoop { get; init; }
    [Wire("aimguideconfigid")] public required Ref<AimGuide> AimGuide { get; init; }
    [Wire("spawnweightid")] public required Ref<SpawnArea> Spawns { get; init; }
    [Wire("pointrangeid")] public string Zones => $"{VDConstants.POINT_RANGES_CATEGORY}-{Spawns.Value.Code}";

    internal override void Check(Expect expect)
    {
        expect(Lowest < Highest, "lowest", "must be below the highest");
    }
}

public enum CourtKind { Default = 1, Beach, Generic = 4, Night, Airport, TrainStation, JunkYard, Neon, Rooftop, Moon }

/// <summary>A hoop that differs from the usual one.</summary>
public sealed record Hoop : Coded
{
    [Wire("hoopsize")] public required string Size { get; init; }

    /// <summary>How far the rim is above its usual height. Negative if it is lower.</summary>
    [Wire("basketHeight"), Range(-1, 1)] public double Height { get; init; }
    [Wire("backboardBounciness"), Range(0, 1)] public double BoardBounce { get; init; } = 0.5;
    [Wire("rimBounciness"), Range(0, 1)] public double RimBounce { get; init; } = 0.5;

    /// <summary>The scale of the hoop. If it isn't null, it replaces <see cref="Stage.HoopScale"/>.</summary>
    [Wire("rimScale"), Range(0.5, 2)] public double? Scale { get; init; }
}

/// <summary>The three zones of a court, and the areas in which balls appear.</summary>
public sealed record SpawnArea : Coded
{
    /// <summary>The borders of the three zones, from the hoop outwards.</summary>
    [Length(4, 4), Range(-5.5, 5.5)] public IReadOnlyList<double> Zones { get; init; } = [-5.4, -1.8, 1.8, 5.4];

    [Wire("spawnWeight"), Length(1, 100)] public required IReadOnlyList<SpawnBox> Boxes { get; init; }

    [Wire("pointerRange")] public IReadOnlyList<ZoneRanges> Ranges =>
        [new() { X1 = Zones[0], X2 = Zones[1], X3 = Zones[2], X4 = Zones[3] }];

    internal override void Check(Expect expect)
    {
        expect(Zones.Zip(Zones.Skip(1)).All(zone => zone.First < zone.Second), "zones", "must increase");
        expect(Boxes.Sum(box => box.Weight) > 0, "boxes", "have no weight, so no ball would appear");
        expect(Boxes.All(box => box.Left >= Zones[0] && box.Right <= Zones[3]), "boxes", "lie outside the zones");
    }
}

public sealed record ZoneRanges : Entry
{
    [Wire("x1_min")] public double X1 { get; init; }
    [Wire("x1_max"), Wire("x2_min")] public double X2 { get; init; }
    [Wire("x2_max"), Wire("x3_min")] public double X3 { get; init; }
    [Wire("x3_max")] public double X4 { get; init; }
}

/// <summary>A rectangle in which balls appear. X contains its left and right edge, Y its bottom and top.</summary>
public sealed record SpawnBox : Entry
{
    [Length(2, 2), Range(-5.5, 5.5)] public required IReadOnlyList<double> X { get; init; }
    [Length(2, 2), Range(-2.6, 2.9)] public required IReadOnlyList<double> Y { get; init; }
    [Wire("weight")] public required double Weight { get; init; }

    // The grid on which balls appear, as a fraction of the rectangle's width or height. With 0, they appear anywhere.
    [Wire("x_FloatInt"), Range(0, 1)] public double StepX { get; init; }
    [Wire("y_FloatInt"), Range(0, 1)] public double StepY { get; init; }

    [Wire("x_min")] public double Left => X[0];
    [Wire("x_max")] public double Right => X[1];
    [Wire("y_min")] public double Bottom => Y[0];
    [Wire("y_max")] public double Top => Y[1];

    internal override void Check(Expect expect)
    {
        expect(Left < Right, "x", "must go from left to right");
        expect(Bottom < Top, "y", "must go from bottom to top");
    }
}

/// <summary>A deck of cards. Each slot opens with a court, or is open from the start if it has none.</summary>
[Always("1", "enable")]
public sealed record Deck : Entry
{
    [Wire("Desk")] public int Number => Position;
    [Wire("Slot{0}", IfNone = ""), Length(6, 6)] public required IReadOnlyList<Ref<Court>?> Slots { get; init; }
}

/// <summary>A hint that the versus screen shows while the player waits for an opponent, on one court or on all of them.</summary>
public sealed record Hint : Entry
{
    [Wire("HintText")] public required string Text { get; init; }
    [Wire("UnlockRoom", IfNone = "")] public Ref<Court>? Court { get; init; }
    [Wire("Timer")] public TimeSpan Time { get; init; } = TimeSpan.FromSeconds(4);
}
