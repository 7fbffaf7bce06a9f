/*
 * Opens sample screens for reward boxes, using the game's own models and panels. OpenBoxes builds
 * a scene of its own through Show, while the other entry points open the home screen and add a
 * Loaded callback that finds the game and opens a panel on it. Open and OpenRewards share the
 * sample rewards from Contents, which also changes the cards the player owns in the session.
 */
using Rimvale.Rules;

namespace Rimvale;

/// <summary>The reward boxes, their contents, and how they open.</summary>
static class BoxScreens
{
    /// <summary>Shows every type of box, closed and open.</summary>
    public static void OpenBoxes(Host host)
    {
        const float Scale = 0.7f;
        var game = SamplePlayer.Open(host);
        Show(host, scene =>
        {
            var sheet = scene.Root.Screen("Boxes");
            var boxes = game.rgVDDataHolder.rewardBoxTypes;
            // Looks and box types are paired by index, so rewardBoxTypes needs at least as many
            // entries as BoxLook.All, in the same order.
            for (var i = 0; i < BoxLook.All.Count; i++)
            {
                var x = -784 + 374 * i;
                var closed = BoxModel.Build(sheet, BoxLook.All[i]);
                (closed.Object.Position, closed.Object.Scale) = (new(x, 70), new(Scale));
                closed.Run(Strain(closed));
                sheet.Text(boxes[i].boxName, TextStyles.Button).At(x, 8);
                var open = BoxModel.Build(sheet, BoxLook.All[i], "6");
                (open.Object.Position, open.Object.Scale) = (new(x, -430), new(Scale));
                if (open.Open() is { } lid) lid.IsOn = false;
                open.ShowCards(4);
            }
        });

        static IEnumerator<Wait> Strain(BoxModel box)
        {
            // The loop has no end of its own, so the wait in each round is what hands control
            // back. The first rattle comes after one second.
            while (true)
            {
                yield return Wait.RealSeconds(1);
                box.Rattle();
            }
        }
    }

    /// <summary>Opens a box that was won at the quarry. It contains coins, gems, balls and cards.</summary>
    public static void Open(Host host, string type)
    {
        HomeScreen.Open(host, MENU_SCREEN.HOME);
        host.Scenes.Loaded.Add(_ =>
        {
            var game = MainGameHandler.Find(host)!;
            BoxRewardsAnimationPanel.Open(game, new(type, Contents(game)) { courtID = game.rgVDDataHolder.itemListInfo[5].ID });
        });
    }

    /// <summary>Shows the contents of a box side by side.</summary>
    public static void OpenRewards(Host host)
    {
        HomeScreen.Open(host, MENU_SCREEN.HOME);
        host.Scenes.Loaded.Add(_ =>
        {
            var game = MainGameHandler.Find(host)!;
            game.OpenPanel(new RewardsViewManager(Contents(game)));
        });
    }

    /// <summary>Shows the details of a locker that was won at the station.</summary>
    public static void OpenDetails(Host host, bool isCounting, bool showsOdds = false)
    {
        HomeScreen.Open(host, MENU_SCREEN.HOME);
        host.Scenes.Loaded.Add(_ =>
        {
            var game = MainGameHandler.Find(host)!;
            var box = game.rewardBoxes.GetBox(1)!;
            // Done before the panel is created, so that the panel receives the box already in the
            // state that isCounting asks for.
            if (!isCounting) box.start_time = "";
            var panel = game.OpenPanel(new BoxInfoUIHandler(box.box_type, box.entity_id) { Box = box });
            if (showsOdds) panel.ShowBoxInfo();
        });
    }

    /// <summary>
    /// Returns coins, gems, balls and eight card rewards. The card entries also update the session
    /// as they are made; the collection expression runs the lambda once for each entry before
    /// returning, so reading the result again doesn't repeat those updates.
    /// </summary>
    static IReadOnlyList<BoxRewardsInfo> Contents(MainGameHandler game)
    {
        (string Name, int Count)[] cards =
        [
            ("vampire-buckets", 1), ("ufo", 1), ("on-fire", 1), ("freezer", 3), ("dr-diet", 3), ("magnet", 8),
            ("windy", 9), ("brick-wall", 7),
        ];
        var session = game.gameSessionManager;
        return
        [
            new(SG_REWARD_TYPE.COINS, "", 1850), new(SG_REWARD_TYPE.CASH, "", 7), new(SG_REWARD_TYPE.BALL, "o91", 5),
            .. cards.Select(entry =>
            {
                // The sample names are picture names, not card IDs, so the card is found through
                // its image. A name that matches no card gives null, and reading CardID below then
                // fails.
                var card = game.rgVDDataHolder.cardModelInfo.Find(card =>
                    game.commonCardResourceManager.GetCardImage(card.type)?.Name == $"cards/{entry.Name}")!;
                var isNew = entry.Name == "vampire-buckets";
                // The new card must be removed before the update that follows, or copies already
                // owned would remain.
                if (isNew) session.SessionCardDetails.RemoveAll(owned => owned.card_id == card.CardID);
                session.UpdateCardDetails(new(card.CardID, entry.Count));
                // The integer division gives a bonus of 1 for the counts 7, 8 and 9, and 0 for 1
                // and 3.
                return new BoxRewardsInfo(SG_REWARD_TYPE.CARD, card.CardID, entry.Count) { IsNew = isNew, Bonus = entry.Count / 7 };
            }),
        ];
    }

    static void Show(Host host, Action<Scene> build)
    {
        // The scene is registered before it is loaded, under the same name.
        host.Scenes.Add("Boxes", scene =>
        {
            scene.Root.Add("Camera").Add(new Camera { Background = Palette.Dusk });
            build(scene);
        });
        host.Scenes.Load("Boxes");
    }
}
