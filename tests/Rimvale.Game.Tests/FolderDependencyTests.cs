using System.Text.RegularExpressions;

namespace Rimvale.Game.Tests;

/// <summary>
/// Checks that the game's folders don't depend on each other in a circle. Startup isn't checked, because it connects all other folders.
/// </summary>
public sealed partial class FolderDependencyTests
{
    const string Root = "Startup";

    [Fact]
    public void Folders_do_not_depend_on_each_other_in_a_circle()
    {
        var house = Path.Combine(HostOptions.Headless.ContentFolder, "../src/Rimvale.Game");
        var files = (
            from path in Directory.EnumerateFiles(house, "*.cs", SearchOption.AllDirectories)
            let room = Path.GetRelativePath(house, path).Split('/', '\\')[0]
            where room is not ("bin" or "obj" or Root) && !room.EndsWith(".cs", StringComparison.Ordinal)
            select (Room: room, Name: Path.GetFileName(path), Text: Noise().Replace(File.ReadAllText(path), ""))).ToList();
        var homes = files
            .SelectMany(static file => Declarations().Matches(file.Text).Select(type => (type.Groups[1].Value, file.Room)))
            .DistinctBy(static type => type.Value)
            .ToDictionary(static type => type.Value, static type => type.Room);
        var uses = (
            from file in files
            from word in Words().Matches(file.Text).Select(static word => word.Value).Distinct()
            where homes.TryGetValue(word, out var home) && home != file.Room
            select (From: file.Room, To: homes[word], Why: $"{file.Room}/{file.Name} uses {word} of {homes[word]}")).ToList();

        // Repeatedly remove the uses of folders that use no other folder. What is left is part of a circle, or leads into one.
        while (uses.RemoveAll(use => uses.TrueForAll(other => other.From != use.To)) > 0)
        {
        }
        Assert.True(uses.Count == 0, $"There is a circle among these uses:\n{string.Join('\n', uses.Select(static use => use.Why))}");
    }

    [GeneratedRegex(@"//.*|""""""[\s\S]*?""""""|""(\\.|[^""\\\n])*""")]
    private static partial Regex Noise();

    [GeneratedRegex(@"^(?:public |sealed |static |abstract |partial |readonly )*(?:class|record struct|record|struct|enum|interface) (\w+)",
        RegexOptions.Multiline)]
    private static partial Regex Declarations();

    /// <summary>Finds words in places where the name of a type can be.</summary>
    [GeneratedRegex(@"(?<![.\w])[A-Z]\w+(?=[?\[\]]* \w|[.<>(?\[)])")]
    private static partial Regex Words();
}
