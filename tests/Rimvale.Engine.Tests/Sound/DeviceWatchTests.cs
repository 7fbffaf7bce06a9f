namespace Rimvale.Engine.Tests;

public sealed class DeviceWatchTests
{
    // MonoGame opens a device only once in a process, so both situations are in one test.
    [Fact]
    public void The_music_plays_once_there_is_an_audio_device_and_continues_after_it_was_lost()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Other systems have no /dev/full.");
        var folder = Directory.CreateTempSubdirectory("rimvale-sound-");
        var port = Path.Combine(folder.FullName, "port");
        var device = Path.Combine(port, "device.wav");
        // OpenAL reads its settings beside the program. It can write the sound to a file. Without the file's folder, there is no device,
        // and a full disk counts as a lost one.
        var settings = Path.Combine(AppContext.BaseDirectory, "alsoft.conf");
        File.WriteAllText(settings, $"drivers = wave\n[wave]\nfile = {device}\n");
        try
        {
            using var host = new Host(HostOptions.Headless);
            using var speakers = new Speakers { SearchInterval = TimeSpan.FromMilliseconds(10) };
            host.Sound.Speakers = speakers;
            var clip = new Clip([0.5f, -0.5f], rate: 8000);
            host.Sound.Music.PlayTrack(clip);
            Assert.Null(speakers.Open(clip, loops: false));

            Directory.CreateDirectory(port);
            File.CreateSymbolicLink(device, "/dev/full");
            Assert.True(SpinWait.SpinUntil(() => speakers.Open(clip, loops: false) is not null, TimeSpan.FromMinutes(1)));
            host.Frame(0.1f);
            File.Delete(device);

            const int header = 100;
            Assert.True(SpinWait.SpinUntil(
                () => File.Exists(device) && File.ReadAllBytes(device).Skip(header).Any(static sample => sample != 0),
                TimeSpan.FromMinutes(1)));
            host.Sound.StopAll();
        }
        finally
        {
            File.Delete(settings);
            folder.Delete(recursive: true);
        }
    }
}
