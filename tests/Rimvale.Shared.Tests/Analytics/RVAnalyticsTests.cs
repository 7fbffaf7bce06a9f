/*
 * Sends one analytics event at a time through a headless host and checks the JSON entry that it
 * leaves in a file. Each test hands a logging action to LogOne, which owns the temporary folder
 * and the host, and returns the parsed line. The tests then look at its "analytics" and
 * "engagement" parts.
 */
using System.Text.Json.Nodes;
using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Shared.Tests;

public class RVAnalyticsTests
{
    /// <summary>
    /// A null count means that the entry has no part for that destination. With matches played
    /// known, nine fields become ten for both, but ten fields stay ten for analytics and become
    /// eleven for engagement.
    /// </summary>
    [Theory]
    [InlineData(AnalyticsType.ALL, 9, null, 9, 9)]
    [InlineData(AnalyticsType.ALL, 9, 7, 10, 10)]
    [InlineData(AnalyticsType.ALL, 10, 7, 10, 11)]
    [InlineData(AnalyticsType.ANALYTICS_ONLY, 0, 7, 1, null)]
    [InlineData(AnalyticsType.ENGAGEMENT_ONLY, 12, 7, null, 13)]
    public void Each_destination_of_an_analytics_event_gets_the_fields_that_it_accepts(AnalyticsType type, int fields, int? matchesPlayed,
        int? toAnalytics, int? toEngagement)
    {
        var entry = LogOne(matchesPlayed, log => log.LogEvent(
            Event.Quest, type, Enumerable.Range(0, fields).Select(static number => ($"field{number}", (object?)number))));
        Assert.Equal("Quest", (string?)entry["event"]);
        Assert.Equal((toAnalytics, toEngagement), (entry["analytics"]?.AsObject().Count, entry["engagement"]?.AsObject().Count));
    }

    [Fact]
    public void All_values_of_an_analytics_event_are_written_as_strings()
    {
        var entry = LogOne(matchesPlayed: 7, static log => log.LogEvent(
            Event.SpalshAnimFinished, ("none", null), ("yes", true), ("half", 0.5f),
            ("kind", PANEL_TYPE.VsScreen), ("name", "\"Zoë\"\n張")));
        Assert.Equal(
            """{"none":"","yes":"True","half":"0.5","kind":"VsScreen","name":"\"Zoë\"\n張","matches_played":"7"}""",
            entry["analytics"]!.ToJsonString(new() { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping }));
    }

    static JsonNode LogOne(int? matchesPlayed, Action<RVAnalytics> log)
    {
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            using (var host = new Host(HostOptions.Headless with { PlayerFolder = folder.FullName }))
            {
                Of(host).MatchesPlayed = () => matchesPlayed;
                log(Of(host));
            }
            // The host is disposed before the file is read, and Assert.Single fails if the event
            // left no line or several.
            return JsonNode.Parse(Assert.Single(File.ReadLines(Path.Combine(folder.FullName, FileName))))!;
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
