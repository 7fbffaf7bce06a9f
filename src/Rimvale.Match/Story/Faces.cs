namespace Rimvale.Match;

public enum Mood { Calm, Cheer, Wince, Worry, Blink }

/// <summary>
/// The pictures of somebody who shows what he feels. Beside "fan-cap" lie "fan-cap-cheer" and so on; a mood without a picture looks calm.
/// </summary>
public sealed class Faces
{
    readonly Picture[] _pictures;

    public Faces(Host host, Picture calm) =>
        _pictures = [.. Enum.GetValues<Mood>().Select(mood => Find(host, calm.Name, mood) ?? calm)];

    public Picture this[Mood mood] => _pictures[(int)mood];

    /// <summary>The pictures that there are besides the calm one.</summary>
    public static IEnumerable<Picture> Of(Host host, string calm) =>
        Enum.GetValues<Mood>().Select(mood => Find(host, calm, mood)).OfType<Picture>();

    static Picture? Find(Host host, string calm, Mood mood)
    {
        var name = $"{calm}-{mood.ToString().ToLowerInvariant()}";
        return host.Art.Has(name) ? host.Art[name] : null;
    }
}
