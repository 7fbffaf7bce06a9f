/*
 * Tests how RG_VDDataRefiner turns the text of a configuration into a holder, and above all how it
 * fails. Most tests spoil one spot of a new SampleConfiguration and read it, which serializes the
 * changed tree and refines it. Errors must be ConfigurationExceptions whose Group and Key lead to
 * the spot. The rest covers which entities and groups count, and independence from the system's
 * language.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Xunit;

namespace Rimvale.Rules.Tests;

public class ReadingTests
{
    [Theory]
    [InlineData("oc23", "code boxName label instantUnlockCost instantUnlockCostWhenSlotsFull storeboxtype rewardsTable")]
    [InlineData("oc6",
        "categoryCode code roomName label unlocksTrophies entryCost winTrophies looseTrophies maxTrophies winAmount boxes cardUnlocks boxCycle gametimer")]
    [InlineData("oc8", "code cycleList")]
    [InlineData("oc3", "code ballTypes label ballName description ballplacement purchaseCostBallAvailable balldata")]
    [InlineData("oc1", "code cardfunctionality label cardName description cardType cardbehaviour leveldata")]
    [InlineData("oc5", "code upgradeInfo")]
    [InlineData("oc45", "deskTable")]
    [InlineData("oc16", "streakData")]
    [InlineData("oc12", "courtid eventStartTime eventEndTime code rules label eventData")]
    [InlineData("oc39", "code rulesAndSequences milestones")]
    [InlineData("oc15", "code label eventStartTime eventEndTime eventdata")]
    [InlineData("oc33", "leaguesData")]
    [InlineData("oc29", "matchmakecriteria")]
    [InlineData("oc28", "botData")]
    [InlineData("oc27", "courtId courtdata")]
    [InlineData("oc24", "code minspawny maxspawny hoopscale")]
    [InlineData("oc30", "code spawnWeight")]
    [InlineData("oc38", "hapticdata")]
    [InlineData("oc26", "hints")]
    [InlineData("oc37", "surveytriggerinfo")]
    [InlineData("oc42", "questmaindetails")]
    [InlineData("oc41", "questgoalsdetails")]
    [InlineData("oc43", "questbucketdetails")]
    [InlineData("oc49", "rewardTable")]
    [InlineData("oc11", "displayOrder code label displayName productType amount costAmount")]
    [InlineData("oc14", "code label packname")]
    public void The_error_for_a_missing_key_names_the_key(string category, string keys)
    {
        foreach (var key in keys.Split(' '))
        {
            // Needs a new sample for each key, since a key removed earlier would still be missing
            // and could be the one reported.
            var sample = new SampleConfiguration();
            sample.Entity(category).Remove(key);

            var problem = Assert.Throws<ConfigurationException>(sample.Read);

            Assert.Equal((category, key), (problem.Group, problem.Key));
        }
    }

    [Fact]
    public void The_error_for_a_missing_group_or_root_member_names_it()
    {
        var sample = new SampleConfiguration();
        // The two excepted groups are reached through references from courts. SectionTests shows
        // that without oc32 the error names the referring key, courtparameterid, instead of the
        // group.
        foreach (var category in sample.Groups.Select(group => (string)group!["code"]!).Except(["oc31", "oc32"]))
        {
            // The removal is done on a second sample, because the loop is still enumerating the
            // first one, and changing a list during that throws.
            var without = new SampleConfiguration();
            without.Groups.RemoveAll(group => (string)group!["code"]! == category);
            Assert.Equal(category, Assert.Throws<ConfigurationException>(without.Read).Group);
        }
        foreach (var member in sample.Root.AsObject().Select(member => member.Key))
        {
            var without = new SampleConfiguration();
            without.Root.AsObject().Remove(member);
            Assert.Equal(member, Assert.Throws<ConfigurationException>(without.Read).Key);
        }
    }

    [Fact]
    public void The_error_for_an_invalid_value_in_a_table_names_the_row()
    {
        var sample = new SampleConfiguration();
        // The second ball is o82. The message gives group, entity, key, row and field, and rows
        // count from 0, so the second row is [1].
        sample.Entity("oc3", 1)["purchaseCostBallAvailable"]![1]!["Count"] = "12a";

        var problem = Assert.Throws<ConfigurationException>(sample.Read);

        Assert.Equal("oc3 o82 purchaseCostBallAvailable[1].Count: \"12a\" isn't a valid whole number", problem.Message);
    }

    /// <summary>
    /// Broken JSON, a root that isn't an object and an empty text are reported alike, with the
    /// file's name as the group.
    /// </summary>
    [Theory]
    [InlineData("{")]
    [InlineData("[]")]
    [InlineData("")]
    public void A_file_that_is_not_a_configuration_is_rejected(string text) =>
        Assert.Equal("GameInfo.json", Assert.Throws<ConfigurationException>(() => RG_VDDataRefiner.RefineGameInfo(text)).Group);

    [Theory]
    [InlineData("oc39", "streaktunables")]
    [InlineData("oc33", "leaguesData")]
    public void A_configuration_table_that_is_not_a_list_is_rejected(string category, string key)
    {
        var sample = new SampleConfiguration();
        sample.Entity(category)[key] = "1";

        Assert.Equal(key, Assert.Throws<ConfigurationException>(sample.Read).Key);
    }

    [Theory]
    [InlineData("null")]
    [InlineData("[3]")]
    [InlineData("\"\"")]
    [InlineData("\"-\"")]
    [InlineData("\"99999999999999999999\"")]
    public void Broken_values_cause_no_exception_other_than_ConfigurationException(string spoilt)
    {
        var text = new SampleConfiguration().Root.ToJsonString();
        foreach (Match value in Regex.Matches(text, "(?<=:)\"[^\"]*\""))
        {
            // Cuts from the unspoilt text each time, so one value is broken at once and the match
            // positions stay valid.
            var broken = text[..value.Index] + spoilt + text[(value.Index + value.Length)..];
            // Some replacements are still acceptable values, so a read without an error passes;
            // only the type of an error is checked.
            if (Record.Exception(() => RG_VDDataRefiner.RefineGameInfo(broken)) is { } error)
                Assert.IsType<ConfigurationException>(error);
        }
    }

    [Fact]
    public void Configuration_entities_are_read_only_if_their_status_is_the_text_1()
    {
        var sample = new SampleConfiguration();
        // The number 1 isn't the text "1", so the first court is skipped. The first ball loses its
        // status altogether and is skipped too.
        sample.Entity("oc6")["status"] = 1;
        sample.Entity("oc3").Clear();

        var holder = sample.Read();

        var room = Assert.Single(holder.itemListInfo);
        // Index is counted after the filter: o23 is the second entity but gets 0.
        Assert.Equal(("o23", 0), (room.ID, room.Index));
        Assert.Equal("o82", Assert.Single(holder.ballsListInfo).BallID);
    }

    [Fact]
    public void The_first_of_two_configuration_groups_with_the_same_code_is_used()
    {
        var sample = new SampleConfiguration();
        // The added group is empty, so the list would have no entry if the last group won.
        sample.Groups.Add(new JsonObject { ["code"] = "oc8", ["entities"] = new JsonArray() });

        Assert.Single(sample.Read().boxCycleModelsListInfo);
    }

    [Fact]
    public void Numbers_are_read_in_the_same_way_in_every_language()
    {
        var language = CultureInfo.CurrentCulture;
        // German uses a comma for decimals, so parsing by the current culture would accept "1,2"
        // below. The reader must reject it under this culture too.
        CultureInfo.CurrentCulture = new("de-DE");
        try
        {
            var sample = new SampleConfiguration();
            Assert.Equal(1.2f, sample.Read().coursInfo[1].HoopScale + 0.2f);
            sample.Entity("oc24")["hoopscale"] = "1,2";
            Assert.Throws<ConfigurationException>(sample.Read);
        }
        finally
        {
            // Must run even after a failed assertion, or code that later runs with this culture
            // would format and parse numbers the German way.
            CultureInfo.CurrentCulture = language;
        }
    }
}
