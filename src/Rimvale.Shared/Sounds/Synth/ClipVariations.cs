using System.Collections;

namespace Rimvale.Shared;

/// <summary>
/// A sound in several takes that differ a little, so that nothing repeats like a machine. A take is made when it is first wanted,
/// or ahead of that by <see cref="Sounds.Prepare"/>, and then kept for all games of the process.
/// </summary>
public sealed class ClipVariations : IReadOnlyList<Clip>
{
    readonly Lazy<Clip>[] _clips;
    int _turn = -1;

    internal ClipVariations(int count, Func<Random, Clip> make) : this(count, (random, _) => make(random)) { }

    /// <param name="count">How many takes there are.</param>
    /// <param name="make">Makes a take by its number.</param>
    internal ClipVariations(int count, Func<Random, int, Clip> make)
    {
        _clips = new Lazy<Clip>[count];
        for (var i = 0; i < count; i++)
        {
            var number = i;
            _clips[i] = new(() => make(new Random(number), number));
        }
    }

    public int Count => _clips.Length;

    public Clip this[int index] => _clips[index].Value;

    /// <summary>Another take each time.</summary>
    public Clip Next => this[(Interlocked.Increment(ref _turn) & int.MaxValue) % Count];

    public IEnumerator<Clip> GetEnumerator() => _clips.Select(static clip => clip.Value).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
