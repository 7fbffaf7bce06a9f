using System.Collections;

namespace Rimvale.Shared;

/// <summary>
/// Several variations of a sound. They differ a little, so that the sound isn't monotonous when it is repeated. Each variation is generated
/// when it is first used, or earlier by <see cref="Sounds.Prepare"/>, and then kept until the process ends.
/// </summary>
public sealed class ClipVariations : IReadOnlyList<Clip>
{
    readonly Lazy<Clip>[] _clips;
    int _turn = -1;

    internal ClipVariations(int count, Func<Random, Clip> make) : this(count, (random, _) => make(random)) { }

    /// <param name="count">The number of variations.</param>
    /// <param name="make">Generates a variation. Its index is the second argument.</param>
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

    /// <summary>The variations in turn: each read returns the next one.</summary>
    public Clip Next => this[(Interlocked.Increment(ref _turn) & int.MaxValue) % Count];

    public IEnumerator<Clip> GetEnumerator() => _clips.Select(static clip => clip.Value).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
