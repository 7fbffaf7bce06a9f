namespace Rimvale.Match;

public enum Mood { Calm, Cheer, Wince, Worry, Blink }

/// <summary>
/// The portraits of a character, one for each mood. The picture for a mood is named after the calm one: "fan-cap-cheer" for "fan-cap".
/// Without such a picture, the calm one is shown.
/// </summary>
public sealed class Faces
{
    readonly Picture[] _pictures;

    public Faces(Host host, Picture calm) =>
        _pictures = [.. Enum.GetValues<Mood>().Select(mood => Find(host, calm.Name, mood) ?? calm)];

    public Picture this[Mood mood] => _pictures[(int)mood];

    /// <summary>Returns the pictures that exist for the other moods.</summary>
    public static IEnumerable<Picture> Of(Host host, string calm) =>
        Enum.GetValues<Mood>().Select(mood => Find(host, calm, mood)).OfType<Picture>();

    static Picture? Find(Host host, string calm, Mood mood)
    {
        var name = $"{calm}-{mood.ToString().ToLowerInvariant()}";
        return host.Art.Has(name) ? host.Art[name] : null;
    }
}
