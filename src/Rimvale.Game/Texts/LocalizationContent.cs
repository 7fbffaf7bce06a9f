using System.Globalization;
using System.Text.Json;

namespace Rimvale.Game;

/// <summary>
/// The downloadable texts, which are newer than those that ship with the game. The configuration lists one file per language. It is
/// downloaded once and saved. Its texts replace the shipped ones, also on open screens.
/// </summary>
public sealed class LocalizationContent(MainGameHandler game) : Component
{
    LocalizationManager Texts => LocalizationManager.Of(Host);

    string Name => $"{Texts.GetCurrentLanguage}.json";

    string File => $"ServerDB/{Name}";

    /// <summary>
    /// Downloads the file for the player's language, if the configuration lists another version than the saved one. If it lists none,
    /// deletes the saved file.
    /// </summary>
    public void DownloadLocalizationContent()
    {
        var listed = game.rgVDDataHolder.bundleLocalizationAssetsList.Find(file => file.type == Texts.GetCurrentLanguage);
        if (listed is null)
        {
            // The texts that ship with the game are up to date.
            if (!game.LocalFiles.Has(File)) return;
            game.LocalFiles.Delete(File);
            Texts.Install(null);
            return;
        }
        var version = listed.lastReset.ToString(CultureInfo.InvariantCulture);
        if (game.LocalFiles.Has(File) && Host.Settings.GetText(Name) == version) return;
        Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, listed.hdUrl, "donwloadLocalizationContent", reply =>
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
            Log.Warning($"The downloaded texts in \"{File}\" can't be read: {error.Message}");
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
        // Delete the old file together with its backup. Otherwise the game would load the old backup if the new file got damaged.
        game.LocalFiles.Delete(File);
        if (game.LocalFiles.Write(File, file)) Host.Settings.Set(Name, version);
    }
}
