namespace Rimvale.Shared.Tests;

public sealed class SoundsTests
{
    public static TheoryData<string> Short => [.. Names.Where(static name => !IsLoop(name))];

    public static TheoryData<string> Loops => [.. Names.Where(IsLoop)];

    static IEnumerable<string> Names =>
        typeof(Sounds).GetProperties().Where(static it => it.PropertyType == typeof(Takes)).Select(static it => it.Name);

    [Theory, MemberData(nameof(Short))]
    public void Every_take_is_heard_and_neither_clips_nor_clicks(string name)
    {
        foreach (var clip in TakesOf(name))
        {
            Assert.All(clip.Samples.ToArray(), static sample => Assert.InRange(sample, -0.9f, 0.9f));
            Assert.InRange(Loudest(clip), 0.2f, 0.9f);
            Assert.InRange(Math.Abs(clip.Samples[0]), 0, 0.02f);
            Assert.InRange(Math.Abs(clip.Samples[^1]), 0, 0.001f);
        }
    }

    [Theory, MemberData(nameof(Loops))]
    public void A_loop_ends_as_it_begins(string name)
    {
        var clip = TakesOf(name)[0];
        Assert.InRange(Loudest(clip), 0.2f, 0.9f);
        for (var side = 0; side < clip.Channels; side++)
        {
            // The seam is no steeper than what is heard around it.
            var steepest = 0f;
            for (var i = side; i + clip.Channels < 4000; i += clip.Channels)
                steepest = Math.Max(steepest, Math.Abs(clip.Samples[i + clip.Channels] - clip.Samples[i]));
            Assert.InRange(Math.Abs(clip.Samples[side] - clip.Samples[^(clip.Channels - side)]), 0, steepest * 1.5f);
        }
    }

    [Fact]
    public void All_ids_have_a_sound()
    {
        Assert.Equal((int)SoundId.SOUND_ID_MAX_COUNT, Sounds.Effects.Count);
        Assert.Equal((int)SoundMusicId.SOUND_ID_MUSIC_MAX_COUNT, Sounds.Loops.Count);
    }

    static bool IsLoop(string name) => Sounds.Loops.Contains(TakesOf(name));

    static Takes TakesOf(string name) => (Takes)typeof(Sounds).GetProperty(name)!.GetValue(null)!;

    static float Loudest(Clip clip)
    {
        var loudest = 0f;
        foreach (var sample in clip.Samples) loudest = Math.Max(loudest, Math.Abs(sample));
        return loudest;
    }
}
