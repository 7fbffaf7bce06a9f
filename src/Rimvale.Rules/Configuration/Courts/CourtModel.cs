namespace Rimvale.Rules;

/// <summary>The court that a match is played on: its hoop, its zones and where balls appear.</summary>
public sealed record CourtModel
{
    public string code { get; set; } = "";
    public float minSpawnY { get; set; }
    public float maxSpawnY { get; set; }
    public string? assetBundleName { get; set; }
    public int courtType { get; set; }

    /// <summary>Whether the court has a hoop of its own. Otherwise the match's defaults are used.</summary>
    public bool useSpecificCourtParameters { get; set; }

    public float HoopScale { get; set; }
    public string? HoopSizeString { get; set; }
    public float basketHeight { get; set; }
    public float backBoardBounciness { get; set; }
    public float rimBounciness { get; set; }

    /// <summary>Whether the court has zones of its own.</summary>
    public bool useSpecificPointRanges { get; set; }

    public float x1_min { get; set; }
    public float x1_max { get; set; }
    public float x2_min { get; set; }
    public float x2_max { get; set; }
    public float x3_min { get; set; }
    public float x3_max { get; set; }
    public string? spawnWeightsId { get; set; }
    public string? aimGuideConfigID { get; set; }

    internal static CourtModel Read(ConfigEntry entity, Dictionary<string, ConfigEntry>? hoops, Dictionary<string, ConfigEntry>? ranges)
    {
        var court = new CourtModel
        {
            code = $"{VDConstants.COURT_MODEL_CATEGORY}-{entity.Required("code")}",
            minSpawnY = entity.Required<float>("minspawny"),
            maxSpawnY = entity.Required<float>("maxspawny"),
            HoopScale = entity.Required<float>("hoopscale"),
            assetBundleName = entity.Optional("assetBundleName"),
            courtType = entity.Optional("courtType", 0),
            spawnWeightsId = entity.Optional("spawnweightid") is { } areas ? entity.ItemPart("spawnweightid", areas) : null,
            aimGuideConfigID = entity.Optional("aimguideconfigid"),
        };
        if (Referred(entity, "courtparameterid", hoops) is { } hoop)
            court.ReadParameters(hoop);
        if (Referred(entity, "pointrangeid", ranges) is { } range)
            court.ReadPointRanges(range);
        return court;
    }

    void ReadParameters(ConfigEntry hoop)
    {
        useSpecificCourtParameters = true;
        HoopScale = hoop.Defaulted("rimScale", HoopScale);
        HoopSizeString = hoop.Defaulted("hoopsize", "");
        basketHeight = hoop.Defaulted("basketHeight", 0f);
        backBoardBounciness = hoop.Defaulted("backboardBounciness", 0.5f);
        rimBounciness = hoop.Defaulted("rimBounciness", 0.5f);
    }

    /// <summary>Reads the zones. They are in the first row of a table, or directly in the entity if it has no table.</summary>
    void ReadPointRanges(ConfigEntry entity)
    {
        var range = entity.LooseRowsIfAny("pointerRange").FirstOrDefault(entity);
        if (!range.IsObject)
            return;
        useSpecificPointRanges = true;
        x1_min = range.Defaulted("x1_min", 0f);
        x1_max = range.Defaulted("x1_max", 0f);
        x2_min = range.Defaulted("x2_min", 0f);
        x2_max = range.Defaulted("x2_max", 0f);
        x3_min = range.Defaulted("x3_min", 0f);
        x3_max = range.Defaulted("x3_max", 0f);
    }

    /// <summary>Returns the entity that the court refers to under this key, if any. A reference into a missing group is an error.</summary>
    static ConfigEntry? Referred(ConfigEntry entity, string key, Dictionary<string, ConfigEntry>? table)
    {
        if (entity.Optional(key) is not { Length: > 0 } code)
            return null;
        if (table is null)
            throw entity.Error(key, $"\"{code}\" refers to a group that is missing");
        return table.TryGetValue(entity.ItemPart(key, code), out var found) ? found : null;
    }
}

/// <summary>A set of areas in which balls appear.</summary>
public sealed record SpawnBoxesModel
{
    public string? spawnWeightsId { get; set; }
    public List<SpawnBoxModel> spawnBoxes { get; set; } = [];

    internal static SpawnBoxesModel Read(ConfigEntry entity) => new()
    {
        spawnWeightsId = entity.Text("code"),
        spawnBoxes = [.. entity.Rows("spawnWeight").Select(SpawnBoxModel.Read)],
    };
}

/// <summary>
/// A rectangle in which balls appear. The weight decides how often the rectangle is picked. The grid decides at which spots in the
/// rectangle balls can appear.
/// </summary>
public sealed record SpawnBoxModel
{
    public float x_min { get; set; }
    public float x_max { get; set; }
    public float y_min { get; set; }
    public float y_max { get; set; }
    public float x_floatInt { get; set; }
    public float y_floatInt { get; set; }
    public float weight { get; set; }

    internal static SpawnBoxModel Read(ConfigEntry row) => new()
    {
        x_min = row.Defaulted("x_min", 0f),
        x_max = row.Defaulted("x_max", 0f),
        y_min = row.Defaulted("y_min", 0f),
        y_max = row.Defaulted("y_max", 0f),
        x_floatInt = row.Defaulted("x_FloatInt", 0f),
        y_floatInt = row.Defaulted("y_FloatInt", 0f),
        weight = row.Defaulted("weight", 0f),
    };
}
