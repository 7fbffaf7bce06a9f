/*
 * Opens a tutorial in the sample player's game. The tutorial data and manager are put in place and
 * the menu, versus and match scenes are registered before ShowTutorial starts the lesson.
 */
using Rimvale.Game;
using Rimvale.Match;
using Rimvale.Rules;

namespace Rimvale;

/// <summary>The lessons of a new player.</summary>
static class LessonScreens
{
    public static void Open(Host host, TutorialType lesson)
    {
        var game = SamplePlayer.Open(host);
        game.gameSessionManager.TutorialSessionData = new();
        game.tutorialManager = game.Object.Add(new TutorialManager(game));
        MainMenuManager.Register(host);
        VsScreenView.Register(host);
        GameScene.Register(host, () => new ActualMetaGameAdapter(game));
        game.tutorialManager.ShowTutorial(lesson);
    }
}
