/*
 * Checks that nothing keeps a match's GameManager alive after another scene has replaced it, and
 * that the clock returns to normal speed.
 */
using System.Runtime.CompilerServices;

namespace Rimvale.Match.Tests;

public sealed class GameSceneTests
{
    [Fact]
    public void A_match_is_garbage_collected_after_its_scene_has_closed()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless));
        GameScene.Register(host, static () => new DummyMetaGameAdapter());
        host.Scenes.Add("Menu", static _ => { });
        var driver = Play();
        host.RunUntil(host.Scenes.Load("Menu"));
        host.RunFor(1);
        GC.Collect();
        Assert.False(driver.IsAlive);
        Assert.Equal(1, host.Clock.Scale.Value);

        // Without inlining, the strong reference to the manager ends with this method's frame, and
        // can't linger in the test's own frame and defeat the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Play()
        {
            host.RunUntil(host.Scenes.Load(GameScene.Name));
            host.RunFor(8);
            return new(host.Find<GameManager>());
        }
    }
}
