using System.Text.RegularExpressions;

namespace Rimvale.Game;

/// <summary>
/// The art packs that the configuration lists: a court's picture in the menu ("o22"), its scenery ("harbour"), the store's icons
/// ("storeresources"), an offer ("store" and its code). Each version of a pack is downloaded once and kept on disk. Art that isn't listed
/// ships with the game. If a pack can't be downloaded, the previous art stays in use.
/// </summary>
public sealed partial class AssetBundleManager(MainGameHandler game) : Component
{
    const string Folder = "ServerDB/Packs";

    /// <summary>
    /// The maximum time that the player waits for a court's new art, in real seconds, if there is older art to show instead.
    /// </summary>
    const float Patience = 5;

    readonly Dictionary<string, (string File, ArtPack Pack)> _loaded = [];
    readonly HashSet<string> _downloading = [];
    readonly HashSet<string> _missed = [];
    int _loading;
    bool _isOffline;

    /// <summary>
    /// Raised for each requested pack, with whether there is art to show. There is none if no version of a listed pack could be loaded and
    /// the game ships no scenery of that name.
    /// </summary>
    public Signal<Action<string, bool>> OnStageAssetsLoadCompletion { get; } = new();

    /// <summary>
    /// The listed packs with pictures of courts in the menu: "o" and the court's number, or "oCS" for the court that is coming soon.
    /// </summary>
    public IEnumerable<string> CourtPictures =>
        game.rgVDDataHolder.bundleAssetsList.Select(static bundle => bundle.type)
            .Where(static name => CourtPicture().IsMatch(name)).Distinct();

    /// <summary>
    /// Downloads all new packs in the background, one after another. Files of packs that are no longer listed are deleted.
    /// </summary>
    public Routine StartAssetBundleDownloading(Action? completed = null)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            _isOffline = false;
            var bundles = game.rgVDDataHolder.bundleAssetsList.DistinctBy(static bundle => bundle.type).ToArray();
            Forget(file => !bundles.Any(bundle => IsOf(bundle.type, file)));
            foreach (var bundle in bundles)
            {
                // Packs that a screen is waiting for go first.
                yield return Wait.Until(() => _loading == 0);
                yield return Wait.For(Download(bundle));
            }
            completed?.Invoke();
        }
    }

    /// <summary>
    /// Loads the images of these packs into <see cref="Art"/>, and downloads the packs first if necessary. Each screen requests the packs
    /// that it shows. They stay loaded for the next screens.
    /// </summary>
    /// <param name="completed">
    /// Called in any case, with whether there is art to show for all names. Art that the configuration doesn't list ships with the game.
    /// </param>
    public Routine LoadAssetBundlesOnHeap(IEnumerable<string> names, Action<bool>? completed = null)
    {
        return Run(Steps([.. names]));

        IEnumerator<Wait> Steps(string[] names)
        {
            _isOffline = false;
            var areAllThere = true;
            foreach (var name in names)
            {
                yield return Wait.For(Load(name));
                var isThere = _loaded.ContainsKey(name) || Find(name) is null || HasScenery(name);
                areAllThere &= isThere;
                OnStageAssetsLoadCompletion.Listeners?.Invoke(name, isThere);
            }
            completed?.Invoke(areAllThere);
        }
    }

    /// <summary>Unloads all packs. Images that are on the screen stay as they are.</summary>
    public void UnloadAllBundles()
    {
        foreach (var (_, pack) in _loaded.Values) Host.Art.Remove(pack);
        _loaded.Clear();
    }

    protected override void OnDestroyed() => UnloadAllBundles();

    static string FileOf(BundleAssetsInfo bundle) => $"{Folder}/{bundle.type}.{bundle.lastReset}.zip";

    /// <summary>Whether a file is some version of a pack.</summary>
    static bool IsOf(string name, string file) => file.StartsWith($"{Folder}/{name}.", StringComparison.Ordinal);

    [GeneratedRegex(@"^[A-Za-z0-9_-]+\z")]
    private static partial Regex PlainName();

    [GeneratedRegex(@"^o([0-9]+|CS)\z")]
    private static partial Regex CourtPicture();

    bool HasScenery(string name) => Scenery.Has(Host, $"courts/{name}");

    BundleAssetsInfo? Find(string name) => game.rgVDDataHolder.bundleAssetsList.Find(bundle => bundle.type == name);

    void Forget(Func<string, bool> isOld)
    {
        foreach (var file in game.LocalFiles.List(Folder).Where(isOld).ToArray()) game.LocalFiles.Delete(file);
    }

    Routine Load(string name)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            _loading++;
            try
            {
                if (Find(name) is not { } bundle) yield break;
                var newest = FileOf(bundle);
                if (_loaded.GetValueOrDefault(name).File == newest) yield break;
                // If an earlier download of this version failed or took too long, and there is other art to show, don't make the player
                // wait for the download again.
                if (!_missed.Contains(newest) || !HasScenery(name))
                {
                    var download = Download(bundle);
                    var until = Clock.RealNow + Patience;
                    yield return Wait.Until(() => download.IsDone || Clock.RealNow > until && HasScenery(name));
                    if (!game.LocalFiles.Has(newest)) _missed.Add(newest);
                }

                // Try the newest version first. An older one is better than none.
                foreach (var file in game.LocalFiles.List(Folder).Where(file => IsOf(name, file))
                    .OrderByDescending(file => file == newest).ToArray())
                {
                    if (_loaded.GetValueOrDefault(name).File == file) yield break;
                    var reading = Task.Run(() => game.LocalFiles.Read(file, static archive => ArtPack.Read([.. archive])));
                    yield return Wait.For(reading);
                    if (Take(reading, file) is not { } pack) continue;
                    // Meanwhile, another request may have loaded this version of the pack or an earlier one.
                    if (_loaded.Remove(name, out var earlier)) Host.Art.Remove(earlier.Pack);
                    _loaded.Add(name, (file, pack));
                    Host.Art.Add(pack);
                    yield break;
                }
            }
            finally
            {
                _loading--;
            }
        }
    }

    /// <summary>
    /// Downloads the listed version of a pack, unless the file exists. If the pack is already being downloaded, waits for that.
    /// </summary>
    Routine Download(BundleAssetsInfo bundle)
    {
        var (name, file) = (bundle.type, FileOf(bundle));
        return Run(_downloading.Contains(name) ? WaitForIt() : Steps());

        IEnumerator<Wait> WaitForIt()
        {
            yield return Wait.Until(() => !_downloading.Contains(name));
        }

        IEnumerator<Wait> Steps()
        {
            if (!PlainName().IsMatch(name))
            {
                Log.Warning($"\"{name}\" isn't a valid name for an art pack.");
                yield break;
            }
            // The check for an internet connection can delay the game. So after one failure, skip the other packs.
            if (_isOffline || game.LocalFiles.Has(file)) yield break;

            _downloading.Add(name);
            try
            {
                WebRequestInfo reply = null!;
                yield return Wait.For(Run(game.webRequestHandler.Request(
                    WEB_REQUEST_TYPE.GET, bundle.hdUrl, "downloadAssetBundle", answer => reply = answer)));
                _isOffline = !reply.isInterNetConnectionAvailable;
                if (!reply.isSuccess) yield break;

                var reading = Task.Run<ArtPack?>(() => ArtPack.Read(reply.callBackData));
                yield return Wait.For(reading);
                if (Take(reading, bundle.hdUrl) is null || !game.LocalFiles.Write(file, reply.callBackData)) yield break;
                Forget(other => IsOf(name, other) && other != file);
            }
            finally
            {
                _downloading.Remove(name);
            }
        }
    }

    /// <summary>Returns the pack that was read, or null if it can't be used.</summary>
    ArtPack? Take(Task<ArtPack?> reading, string source)
    {
        try
        {
            if (reading.GetAwaiter().GetResult() is not { } pack) return null;
            Scenery.Check(Host, pack);
            return pack;
        }
        catch (Exception error)
        {
            Log.Error($"The art pack \"{source}\" can't be used: {error.Message}");
            return null;
        }
    }
}
