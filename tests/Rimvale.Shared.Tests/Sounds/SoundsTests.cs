/*
 * Measures the samples of the game's sounds: peaks must stay between an audible level and full
 * scale, and clips must start and end near zero, because a jump there is heard as a click. Effects
 * are checked as whole clips, while music is rendered second by second and compared across the
 * seams. The theories take their cases from Sounds itself, so a new ClipVariations property is
 * tested without a change here.
 */
namespace Rimvale.Shared.Tests;

public sealed class SoundsTests
{
    public static TheoryData<string> Names =>
        [.. typeof(Sounds).GetProperties().Where(static it => it.PropertyType == typeof(ClipVariations)).Select(static it => it.Name)];

    public static TheoryData<SoundMusicId> Music => [.. Enumerable.Range(0, Sounds.Music.Count).Select(static id => (SoundMusicId)id)];

    [Theory, MemberData(nameof(Names))]
    public void Every_sound_is_audible_and_neither_clips_nor_clicks(string name)
    {
        foreach (var clip in TakesOf(name))
        {
            float[] samples = [.. clip.Samples.ToArray().Select(static sample => (float)sample / short.MaxValue)];
            Assert.InRange(Loudest(samples), 0.2f, 0.9f);
            Assert.InRange(Math.Abs(samples[0]), 0, 0.02f);
            Assert.InRange(Math.Abs(samples[^1]), 0, 0.001f);
        }
    }

    [Fact]
    public void Sounds_of_cards_neither_clip_nor_click()
    {
        foreach (var clip in EffectSounds.All.Concat(EffectSounds.Obstacles).Concat(HoopSounds.All)
            .SelectMany(static clipVariations => clipVariations))
        {
            // The cast to int comes before Abs because Math.Abs throws for short.MinValue.
            Assert.InRange(clip.Samples.ToArray().Max(static sample => Math.Abs((int)sample)) / (float)short.MaxValue, 0.1f, 0.9f);
            // Raw sample units here: 650 of 32767 is about 0.02, and 33 below is about 0.001, the
            // limits used for the other sounds.
            Assert.InRange(Math.Abs((int)clip.Samples[0]), 0, 650);
            Assert.InRange(Math.Abs((int)clip.Samples[^1]), 0, 33);
        }
    }

    [Fact]
    public void Each_sound_of_a_streak_is_stronger_than_the_one_before()
    {
        double[] strengths = [.. Sounds.Streak.Select(static clip => clip.Samples.ToArray().Sum(static sample => (double)sample * sample))];
        Assert.True(strengths is [var third, var fifth, var tenth] && fifth > 1.5 * third && tenth > 1.5 * fifth,
            string.Join(", ", strengths));
    }

    [Theory, MemberData(nameof(Music))]
    public void Music_continues_without_gaps_or_clicks(SoundMusicId id)
    {
        var music = Sounds.Music[(int)id]();
        // Left and right samples alternate, so one second takes twice the rate.
        var second = new float[music.Rate * 2];
        music.Play(second);
        for (var i = 1; i < 25; i++)
        {
            // The last pair must be saved first, since the next Play overwrites the same buffer.
            var (left, right) = (second[^2], second[^1]);
            music.Play(second);
            Assert.InRange(Loudest(second), 0.02f, 0.9f);
            Assert.InRange(Math.Abs(second[0] - left), 0, 0.05f);
            Assert.InRange(Math.Abs(second[1] - right), 0, 0.05f);
        }
    }

    [Fact]
    public void Each_sound_id_has_a_sound()
    {
        Assert.Equal((int)SoundId.SOUND_ID_MAX_COUNT, Sounds.Effects.Count);
        Assert.Equal((int)SoundMusicId.SOUND_ID_MUSIC_MAX_COUNT, Sounds.Music.Count);
    }

    static ClipVariations TakesOf(string name) => (ClipVariations)typeof(Sounds).GetProperty(name)!.GetValue(null)!;

    static float Loudest(ReadOnlySpan<float> samples)
    {
        var loudest = 0f;
        foreach (var sample in samples) loudest = Math.Max(loudest, Math.Abs(sample));
        return loudest;
    }
}
