using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>
/// The system's desktop notifications. Each system has a program that shows them; without that program, there are none. A program that can
/// report clicks runs as long as its notification is visible, and prints a word when the player clicks on the notification.
/// </summary>
/// <param name="clicked">Called when the player clicks on a notification, on any thread.</param>
sealed partial class SystemDesktop(Action<DesktopNotice> clicked) : IDesktop
{
    /// <summary>
    /// The word that a notification program prints when the player clicks on its notification. On Linux, it is also the name of the action
    /// that such a click triggers.
    /// </summary>
    const string Click = "default";

    const string ActionOption = "--action";
    const string KnowsClicks = $"{ActionOption}={Click}=Rimvale";
    const int Interrupt = 2;

    // The texts are passed as environment variables, so that no text can be run as a command. The script ends and removes its notification
    // when its input is closed: by the game, or because the game has ended. If it were killed, its icon would stay in the tray.
    const string WindowsScript = """
        Add-Type -AssemblyName System.Windows.Forms, System.Drawing
        $icon = New-Object System.Windows.Forms.NotifyIcon
        $icon.Icon = [System.Drawing.Icon]::ExtractAssociatedIcon($env:NOTICE_PROGRAM)
        $icon.Visible = $true
        $icon.add_BalloonTipClicked({ [Console]::WriteLine('default'); [System.Windows.Forms.Application]::ExitThread() })
        $icon.add_BalloonTipClosed({ [System.Windows.Forms.Application]::ExitThread() })
        $closed = [Console]::OpenStandardInput().ReadAsync((New-Object byte[] 1), 0, 1)
        $timer = New-Object System.Windows.Forms.Timer
        $timer.Interval = 200
        $timer.add_Tick({ if ($closed.IsCompleted) { [System.Windows.Forms.Application]::ExitThread() } })
        $timer.Start()
        $icon.ShowBalloonTip(10000, $env:NOTICE_TITLE, $env:NOTICE_TEXT, 'None')
        [System.Windows.Forms.Application]::Run()
        $icon.Dispose()
        """;

    readonly List<(Process Program, DesktopNotice Notice)> _shown = [];

    public void Show(DesktopNotice notice)
    {
        // Replace a notification with the same text, so that a friend who sends several challenges doesn't fill the desktop. A click then
        // leads to the latest one.
        TakeBack(shown => shown.Text == notice.Text);
        if (OperatingSystem.IsWindows())
            Start(notice, "powershell.exe", "-NoProfile", "-NonInteractive", "-InputFormat", "None", "-Command", WindowsScript);
        else if (OperatingSystem.IsMacOS())
            Start(notice, "osascript", "-e", "on run argv", "-e", "display notification (item 2 of argv) with title (item 1 of argv)", "-e",
                "end run", notice.Title, notice.Text);
        else ShowOnLinux(notice, KnowsClicks);
    }

    public void TakeBack() => TakeBack(static _ => true);

    void TakeBack(Predicate<DesktopNotice> isOver)
    {
        lock (_shown)
        {
            foreach (var (program, _) in _shown.FindAll(shown => isOver(shown.Notice)))
            {
                if (program.HasExited) continue;
                // notify-send removes its notification when it is interrupted, but not when it is killed.
                if (OperatingSystem.IsLinux()) _ = Signal(program.Id, Interrupt);
                else if (OperatingSystem.IsWindows()) program.StandardInput.Close();
                else program.Kill();
            }
            _shown.RemoveAll(shown => isOver(shown.Notice));
        }
    }

    void ShowOnLinux(DesktopNotice notice, params string[] more) =>
        Start(notice, "notify-send",
            [$"--app-name={notice.Title}", $"--icon={notice.Icon}", .. more, "--", notice.Title, Escape(notice.Text)]);

    /// <summary>
    /// Escapes a text for notify-send, which reads a backslash as the start of an escape sequence. Desktops read the text as markup, so a
    /// player's name in it could become a link.
    /// </summary>
    static string Escape(string text) => text.Replace('<', '‹').Replace(@"\", @"\\");

    void Start(DesktopNotice notice, string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments)
        {
            CreateNoWindow = true,
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["NOTICE_TITLE"] = notice.Title, ["NOTICE_TEXT"] = notice.Text, ["NOTICE_PROGRAM"] = Environment.ProcessPath },
        };
        try
        {
            var started = Process.Start(start)!;
            lock (_shown) _shown.Add((started, notice));
            _ = Follow(started, notice);
        }
        catch (Win32Exception error)
        {
            Log.Info($"Desktop notifications aren't available: {error.Message}");
        }
    }

    async Task Follow(Process program, DesktopNotice notice)
    {
        using var _ = program;
        var errors = program.StandardError.ReadToEndAsync();
        var said = await program.StandardOutput.ReadToEndAsync();
        var complaint = await errors;
        await program.WaitForExitAsync();
        bool isWanted;
        lock (_shown) isWanted = _shown.Remove((program, notice));
        if (said.Trim() == Click) clicked(notice);
        // Older versions of notify-send don't know the option for clicks. They name it in their error and show nothing, so try again
        // without it. Newer versions fail too if the desktop can't report clicks, but they have shown the notification.
        else if (isWanted && program.ExitCode != 0 && complaint.Contains(ActionOption, StringComparison.Ordinal)) ShowOnLinux(notice);
    }

    [LibraryImport("libc", EntryPoint = "kill")]
    private static partial int Signal(int process, int signal);
}
