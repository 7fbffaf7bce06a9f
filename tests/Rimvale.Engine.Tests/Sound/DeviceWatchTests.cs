namespace Rimvale.Engine.Tests;

public sealed class DeviceWatchTests
{
    [Fact]
    public void The_music_continues_after_the_audio_device_was_lost()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Other systems have no /dev/full.");
        var folder = Directory.CreateTempSubdirectory("rimvale-sound-");
        var device = Path.Combine(folder.FullName, "device.wav");
        // OpenAL reads its settings beside the program. It can write the sound to a file, and a full disk then counts as a lost device.
        var settings = Path.Combine(AppContext.BaseDirectory, "alsoft.conf");
        File.WriteAllText(settings, $"drivers = wave\n[wave]\nfile = {device}\n");
        File.CreateSymbolicLink(device, "/dev/full");
        try
        {
            using var host = new Host(HostOptions.Headless);
            using var speakers = new Speakers();
            host.Sound.Speakers = speakers;
            host.Sound.Music.PlayTrack(new Clip([0.5f, -0.5f], rate: 8000));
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
