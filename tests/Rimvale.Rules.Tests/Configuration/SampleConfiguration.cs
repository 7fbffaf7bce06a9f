/*
 * Gives each test its own JSON tree to change, and one shared, already refined holder for tests
 * that only look.
 */
using System.Text.Json.Nodes;

namespace Rimvale.Rules.Tests;

/// <summary>A small configuration with entities in every group. Tests can change it before they read it.</summary>
sealed class SampleConfiguration
{
    /// <summary>
    /// Must stay above Holder: static initializers run in textual order, and Holder's needs this
    /// text.
    /// </summary>
    static readonly string Text = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Configuration", "GameInfo.json"));

    public JsonNode Root { get; } = JsonNode.Parse(Text)!;

    public JsonArray Groups => Root["entityGroups"]!.AsArray();

    public JsonArray Entities(string category) => Groups.First(group => (string?)group!["code"] == category)!["entities"]!.AsArray();

    public JsonObject Entity(string category, int index = 0) => Entities(category)[index]!.AsObject();

    public JsonObject MasterValues => Root["masterValues"]!.AsObject();

    /// <summary>
    /// Serializes the tree anew on each call, so a test may change it and read again.
    /// </summary>
    public RG_VDDataHolder Read() => RG_VDDataRefiner.RefineGameInfo(Root.ToJsonString());

    public static RG_VDDataHolder Holder { get; } = new SampleConfiguration().Read();
}
