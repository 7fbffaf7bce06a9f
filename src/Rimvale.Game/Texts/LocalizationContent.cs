using System.Globalization;
using System.Text.Json;

namespace Rimvale.Game;

/// <summary>
/// The texts that are newer than the game: one file a language, which the configuration lists. It is downloaded once and kept, and its texts take
/// the places of those that ship with the game, also on the screen.
/// </summary>
public sealed class LocalizationContent(MainGameHandler game) : Component
{
    LocalizationManager Texts => LocalizationManager.Of(Host);

    string Name => $"{Texts.GetCurrentLanguage}.json";

    string File => $"ServerDB/{Name}";

    /// <summary>Fetches the file of the player's language, if the configuration has another than the one that is here.</summary>
    public void DownloadLocalizationContent()
    {
        var listed = game.rgVDDataHolder.bundleLocalizationAssetsList.Find(file => file.type == Texts.GetCurrentLanguage);
        if (listed is null)
        {
            // The game has caught up.
            if (!game.LocalFiles.Has(File)) return;
            game.LocalFiles.Delete(File);
            Texts.Install(null);
            return;
        }
        var version = listed.lastReset.ToString(CultureInfo.InvariantCulture);
        if (game.LocalFiles.Has(File) && Host.Settings.GetText(Name) == version) return;
        Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, game.Servers.Locate(listed.hdUrl), "donwloadLocalizationContent", reply =>
            {
                if (reply.isSuccess) Take(reply.callBackData, version);
            }));
    }

    protected override void OnCreated()
    {
        try
        {
            if (game.LocalFiles.Read(File, static file => LanguageData.Read(file)) is { } kept) Texts.Install(kept);
        }
        catch (IOException error)
        {
            Log.Warning($"The texts of \"{File}\" aren't shown: {error.Message}");
        }
    }

    void Take(byte[] file, string version)
    {
        try
        {
            Texts.Install(LanguageData.Read(file));
        }
        catch (JsonException error)
        {
            Log.Error($"The downloaded texts can't be used: {error.Message}");
            return;
        }
        // No older ones may stand in for these, should they be damaged.
        game.LocalFiles.Delete(File);
        if (game.LocalFiles.Write(File, file)) Host.Settings.Set(Name, version);
    }
}
