namespace Rimvale.Match.Tests;

public sealed class GamePlayAudioManagerTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly GamePlayAudioManager _audio;

    public GamePlayAudioManagerTests() => _audio = _host.Scenes.Persistent.Root.Add<GamePlayAudioManager>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_shared_loop_plays_until_its_last_user_stops_it()
    {
        var clip = Sounds.Tap[0];
        _audio.RegisterLoopedSoundSourceForEffect(clip, 1);
        _audio.RegisterLoopedSoundSourceForEffect(clip, 0.5f);
        var voice = Assert.Single(_host.Sound.Voices);
        Assert.Equal(0.5f, voice.Volume);

        _audio.RemoveLoopedSoundSourceForEffect(clip);
        Assert.False(voice.IsDone);
        _audio.RemoveLoopedSoundSourceForEffect(clip);
        _audio.RemoveLoopedSoundSourceForEffect(clip);
        Assert.True(voice.IsDone);
        _audio.RegisterLoopedSoundSourceForEffect(clip, 1);
        Assert.False(_host.Sound.Voices[^1].IsDone);
    }

    [Theory]
    [InlineData(-0.4f, -0.4f)]
    [InlineData(-1.2f, -1)]
    [InlineData(3, 1)]
    public void Stereo_positions_are_limited_to_the_valid_range(float pan, float heard)
    {
        _audio.PlayOneShotSFXPanned(pan, Sounds.Tap[0]);
        Assert.Equal(heard, Assert.Single(_host.Sound.Voices).Pan);
    }
}
