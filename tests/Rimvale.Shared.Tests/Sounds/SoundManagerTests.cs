/*
 * Checks which sounds the SoundManager of a headless host starts and stops under the player's
 * switches for music and effects. The tests start sounds through the manager, then judge by its
 * return value or by the voices left in the host.
 */
namespace Rimvale.Shared.Tests;

public sealed class SoundManagerTests : IDisposable
{
    const SoundMusicId Crowd = SoundMusicId.SOUND_ID_MUSIC_loop_gameplay_crowd;

    readonly Host _host = new(HostOptions.Headless);
    readonly SoundManager _sounds;

    public SoundManagerTests() => _sounds = SoundManager.Of(_host);

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// With music off and effects on, the win sound must stay silent while the tick is heard, so
    /// the win sound doesn't follow the effects switch alone.
    /// </summary>
    [Theory]
    [InlineData(SoundId.SOUND_ID_LEVEL_WIN, false, true, false)]
    [InlineData(SoundId.SOUND_ID_TIMETICK, false, true, true)]
    [InlineData(SoundId.SOUND_ID_TIMETICK, true, false, false)]
    public void A_sound_effect_follows_the_players_settings(SoundId sound, bool music, bool effects, bool isHeard)
    {
        _sounds.Switches = new(music, effects);
        Assert.Equal(isHeard, _sounds.playSound(sound) is not null);
    }

    [Fact]
    public void A_sound_loop_can_follow_the_players_setting_for_effects_instead_of_music()
    {
        _sounds.Switches = new(music: false);
        _sounds.playMusic(Crowd);
        _sounds.playMusic(SoundMusicId.SOUND_ID_SFX_RIMVALE_OPPONET_SEARCH, isSfx: true);
        Assert.IsType<Band>(Assert.Single(_host.Sound.Voices).Clip);
    }

    [Fact]
    public void Stopping_a_sound_loop_that_plays_twice_stops_only_the_newer_one()
    {
        _sounds.playMusic(Crowd, 0.2f);
        _sounds.playMusic(Crowd, 0.4f);
        _sounds.StopMusicWithID(Crowd);
        _host.RunFor(1);
        // The volume tells the two loops apart: 0.2 belongs to the older one.
        Assert.Equal(0.2f, Assert.Single(_host.Sound.Voices, static voice => !voice.IsDone).Volume);

        _sounds.StopAllSounds();
        _host.RunFor(0.5f);
        Assert.Empty(_host.Sound.Voices);
    }
}
