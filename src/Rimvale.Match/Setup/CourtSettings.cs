namespace Rimvale.Match;

/// <summary>The kinds of courts. The configuration and recorded matches contain their numbers.</summary>
public enum Court
{
    Unknown = 0,
    Default = 1,
    Beach = 2,
    Generic = 4,
    Night = 5,
    Airport = 6,
    TrainStation = 7,
    JunkYard = 8,
    Neon = 9,
    Rooftop = 10,
    Moon = 11,
}

/// <summary>The court that a match is played on.</summary>
public sealed record CourtSettings
{
    public Court court { get; set; }

    /// <summary>The configured court, or null for a built-in one.</summary>
    public CourtModel? courtModel { get; set; }

    public float hoopScale { get; set; }

    // The heights between which balls appear in zones without configured boxes.
    public float minSpawnY { get; set; }
    public float maxSpawnY { get; set; }

    public string assetBundleName { get; set; } = "";

    /// <summary>Returns the settings of a built-in court, for a stand-alone match.</summary>
    public static CourtSettings CreateDefaultSettings(Court court)
    {
        var (hoopScale, minSpawnY, maxSpawnY) = court == Court.Generic ? (1.1f, -0.22f, 2.44f) : (1, -2.6f, 2.9f);
        return new()
        {
            court = court, hoopScale = hoopScale, minSpawnY = minSpawnY, maxSpawnY = maxSpawnY, assetBundleName = "GenericCourt"
        };
    }

    /// <summary>
    /// Returns the settings of a configured court. Without one, returns those of a built-in court, with the configured values for scripted
    /// matches.
    /// </summary>
    public static CourtSettings CreateDefaultSettings(Court court, CourtModel? courtModel, RGMasterValues masterValues) =>
        courtModel is null
            ? new()
            {
                court = court,
                hoopScale = masterValues.hoopScale_Tutorial,
                minSpawnY = masterValues.minSpawnY_Tutorial,
                maxSpawnY = masterValues.maxSpawnY_Tutorial,
                assetBundleName = court == Court.Generic ? "GenericCourt" : "DefaultCourt",
            }
            : new()
            {
                court = (Court)courtModel.courtType,
                courtModel = courtModel,
                hoopScale = courtModel.HoopScale,
                minSpawnY = courtModel.minSpawnY,
                maxSpawnY = courtModel.maxSpawnY,
                assetBundleName = courtModel.assetBundleName ?? "",
            };
}
