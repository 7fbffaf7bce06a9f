/*
 * Checks how long voices live, how channels share and limit them, and how WAV data becomes a Clip.
 * The host is headless, so the sounds advance with the time that the tests pass to Frame and
 * RunFor. Most tests play the same silent clip of 1000 samples at 1000 per second, which lasts 1
 * s, and look at IsDone or at the list of voices.
 */
using System.Buffers.Binary;
using System.Text;

namespace Rimvale.Engine.Tests;

public sealed class SoundTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly Clip _clip = new(new float[1000], rate: 1000);

    Channel Effects => _host.Sound.Effects;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Sounds_last_their_full_length_without_an_audio_device()
    {
        var normal = Effects.Play(_clip);
        var high = Effects.Play(_clip, pitch: 2);
        var held = Effects.Play(_clip);
        var loop = Effects.Play(_clip, loops: true);
        held.IsPaused = true;
        // A channel that is off still lets its sounds run to their end.
        Effects.IsOn = false;

        _host.RunFor(0.6f);
        // At double pitch the clip lasts 0.5 s, so it is done after 0.6 s.
        Assert.Equal((false, true), (normal.IsDone, high.IsDone));
        _host.Sound.IsPaused = true;
        // This second doesn't count, because all sound is paused. The normal voice has then played
        // 0.6 s, and 0.5 s more take it past its end.
        _host.RunFor(1);
        Assert.False(normal.IsDone);
        _host.Sound.IsPaused = false;
        _host.RunFor(0.5f);
        Assert.Equal((true, false, false), (normal.IsDone, held.IsDone, loop.IsDone));

        // The voice stays until the fade is over: not done after 0.4 s, done after 0.6 s.
        loop.Stop(fade: 0.5f);
        _host.RunFor(0.4f);
        Assert.False(loop.IsDone);
        _host.RunFor(0.2f);
        Assert.True(loop.IsDone);
        Assert.Equal([held], _host.Sound.Voices);
    }

    [Fact]
    public void A_sound_that_starts_in_a_slow_frame_plays_its_full_length()
    {
        var bell = _host.Scenes.Persistent.Root.Add(new Bell { Clip = _clip });

        // The frame is longer than the clip. If the time of the frame in which the sound starts
        // counted, the voice would be over already.
        _host.Frame(1.5f);
        Assert.False(bell.Voice!.IsDone);
        _host.Frame(1.1f);
        Assert.True(bell.Voice.IsDone);
    }

    [Fact]
    public void A_shared_loop_ends_when_its_last_user_disposes_it()
    {
        var first = Effects.Loop(_clip, 0.2f);
        var second = Effects.Loop(_clip, 0.8f);
        var voice = Assert.Single(_host.Sound.Voices);
        // The second call joins the same voice, which then plays at 0.8 and not at the 0.2 of the
        // first.
        Assert.Equal(0.8f, voice.Volume);

        first.Dispose();
        // A second Dispose of the same handle must not count as the other user's.
        first.Dispose();
        Assert.False(voice.IsDone);
        second.Dispose();
        Assert.True(voice.IsDone);

        // After StopAll, the loop starts again for the next caller.
        using var third = Effects.Loop(_clip);
        _host.Sound.StopAll();
        using var fourth = Effects.Loop(_clip);
        _host.RunFor(0.1f);
        Assert.Single(_host.Sound.Voices);
    }

    [Fact]
    public void GiveWay_makes_the_music_quieter_for_a_moment()
    {
        _host.Sound.Music.GiveWay();
        _host.RunFor(0.2f);
        Assert.InRange(_host.Sound.Music.Loudness, 0.3f, 0.5f);
        _host.RunFor(1);
        // The comparison is exact, so the loudness has to reach 1 and not just approach it.
        Assert.Equal(1, _host.Sound.Music.Loudness);
    }

    [Fact]
    public void If_too_many_sounds_play_the_oldest_one_that_does_not_loop_is_stopped()
    {
        var track = _host.Sound.Music.PlayTrack(_clip)!;
        var live = Effects.Play(new Hum());
        var first = Effects.Play(_clip);
        // With the three voices above, this asks for three more than the limit. The track and the
        // generated sound are older than the first effect, but are spared.
        for (var i = 0; i < Sound.MaxVoices; i++) Effects.Play(_clip);
        Assert.Equal((true, false, false), (first.IsDone, track.IsDone, live.IsDone));
        Assert.Equal(Sound.MaxVoices, _host.Sound.Voices.Count);

        _host.Sound.Music.PlayTrack(null);
        Assert.True(track.IsDone);
    }

    [Theory]
    [InlineData(1, 8, new byte[] { 128, 192 })]
    [InlineData(1, 16, new byte[] { 0, 0, 0, 64 })]
    [InlineData(1, 24, new byte[] { 0, 0, 0, 0, 0, 64 })]
    [InlineData(3, 32, new byte[] { 0, 0, 0, 0, 0, 0, 0, 63 })]
    public void Common_wav_formats_can_be_read(short kind, short bits, byte[] data)
    {
        // Holds the kind at byte 0, the channels at 2, the rate at 4 and the bits at 14. Bytes 8
        // to 13 stay zero, so the reader can't depend on them, nor on the zero size after "RIFF".
        var format = new byte[16];
        BinaryPrimitives.WriteInt16LittleEndian(format, kind);
        BinaryPrimitives.WriteInt16LittleEndian(format.AsSpan(2), 2);
        BinaryPrimitives.WriteInt32LittleEndian(format.AsSpan(4), 8000);
        BinaryPrimitives.WriteInt16LittleEndian(format.AsSpan(14), bits);
        byte[] file = [.. "RIFF\0\0\0\0WAVE"u8, .. Chunk("LIST", [1, 2, 3]), .. Chunk("fmt ", format), .. Chunk("data", data)];

        var clip = Clip.FromWav(file);
        Assert.Equal((2, 8000), (clip.Channels, clip.Rate));
        // The data of each case holds the samples 0 and 0.5. With 8 bits, 128 is silence and 192
        // is (192 - 128) / 128 = 0.5, which becomes 16384 of 32768.
        Assert.Equal([0, 16384], clip.Samples.ToArray());
        // The parts before the data take 12 + 12 + 24 = 48 bytes, so the cut at 50 falls into the
        // name of the data chunk.
        Assert.Throws<FormatException>(() => Clip.FromWav(file.AsSpan(0, 50)));

        // A chunk of odd length gets a padding byte that its length doesn't count. "LIST" with 3
        // bytes tests that the reader skips both.
        static byte[] Chunk(string name, byte[] content) =>
            [.. Encoding.ASCII.GetBytes(name), .. BitConverter.GetBytes(content.Length), .. content, .. new byte[content.Length % 2]];
    }

    /// <summary>Plays its sound in the first frame.</summary>
    sealed class Bell : Component
    {
        public required Clip Clip { get; init; }

        public Voice? Voice { get; private set; }

        protected override void OnFrame() => Voice ??= Host.Sound.Effects.Play(Clip);
    }

    sealed class Hum() : GeneratedClip(rate: 8000)
    {
        public override void Play(Span<float> samples) => samples.Clear();
    }
}
