/*
 * Checks the order in which scenes are prepared, opened and closed. The tests register scenes by
 * name with a function that fills them, request loads and let host frames carry them out. A load
 * on hold waits for Release before its scene replaces the open one.
 */
namespace Rimvale.Engine.Tests;

public sealed class ScenesTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_old_scene_stays_open_until_the_new_one_is_prepared_and_released()
    {
        var isPrepared = false;
        _host.Scenes.Add("Menu", scene => scene.Root.Add("Button"));
        _host.Scenes.Add("Match", scene => scene.Root.Add("Ball"), Prepare);
        _host.Scenes.Load("Menu");
        _host.Frame(0.1f);
        // The persistent scene isn't in Open, so the menu is the only entry.
        var menu = Assert.Single(_host.Scenes.Open);
        var kept = _host.Scenes.Persistent.Root.Add("Music");

        var load = _host.Scenes.Load("Match", hold: true);
        _host.Frame(0.1f);
        Assert.False(load.IsReady);
        // Lets the wait in Prepare end in the next frame. The load is then ready, but the hold
        // still keeps the menu open.
        isPrepared = true;
        _host.Frame(0.1f);
        Assert.True(load.IsReady);
        Assert.True(menu.Root.IsAlive());

        load.Release();
        _host.Frame(0.1f);
        Assert.Equal("Match", Assert.Single(_host.Scenes.Open).Name);
        Assert.True(load.IsDone);
        Assert.False(menu.Root.IsAlive());
        // Objects under the persistent root outlive the change of scene.
        Assert.True(kept.IsActiveInHierarchy);

        IEnumerator<Wait> Prepare()
        {
            yield return Wait.Until(() => isPrepared);
        }
    }

    [Fact]
    public void A_scene_load_on_hold_does_not_block_other_loads()
    {
        foreach (var name in new[] { "Match", "Menu" }) _host.Scenes.Add(name, _ => { });
        var match = _host.Scenes.Load("Match", hold: true);
        _host.Scenes.Load("Menu");
        // The later request overtakes the held one. Once released, Match replaces Menu like a
        // normal load.
        _host.Frame(0.1f);
        Assert.Equal("Menu", Assert.Single(_host.Scenes.Open).Name);
        match.Release();
        _host.Frame(0.1f);
        Assert.Equal("Match", Assert.Single(_host.Scenes.Open).Name);
    }

    [Fact]
    public void A_scene_loaded_beside_other_scenes_leaves_them_open()
    {
        var notices = new List<string>();
        _host.Scenes.Loaded.Add(scene => notices.Add($"+{scene.Name}"));
        _host.Scenes.Unloaded.Add(scene => notices.Add($"-{scene.Name}"));
        _host.Scenes.Add("Menu", _ => { });
        _host.Scenes.Add("Box", _ => { });
        _host.Scenes.Load("Menu");
        _host.Scenes.Load("Box", beside: true);
        _host.Frame(0.1f);
        // Box was opened second, so it has index 1.
        _host.Scenes.Unload(_host.Scenes.Open[1]);
        _host.Scenes.Load("Menu");
        _host.Frame(0.1f);

        // Loading Menu while it is open replaces it: the old one is reported as unloaded before
        // the new one as loaded.
        Assert.Equal(["+Menu", "+Box", "-Box", "-Menu", "+Menu"], notices);
        // An unknown name fails in the call itself, not in a later frame.
        Assert.Throws<KeyNotFoundException>(() => _host.Scenes.Load("Nowhere"));
    }
}
