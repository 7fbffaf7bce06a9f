namespace Rimvale.Game;

/// <summary>
/// The names, images and colours of boxes, for all screens. A box is identified by the code of its type, with or without the category in
/// front.
/// </summary>
public sealed class CommonBoxTextureManager(MainGameHandler game)
{
    /// <summary>The type whose look is used for the boxes of the first lessons, which have no type of their own.</summary>
    public const string StandardBox = "o277";

    /// <summary>Returns the small image of a box, of coins or of gems. Null for anything else.</summary>
    public Picture? GetRewardItemSprite(string code) => Codes.GetSecondPartOfCodeSeperatedByDash(code) switch
    {
        "o1" => game.Host.Art["icons/coin"],
        "o2" => game.Host.Art["icons/gem"],
        var box when IsTutorialBox(box) || FindType(box) is not null => game.Host.Art[$"boxes/{GetBoxMaterialInfo(box).Name}"],
        _ => null,
    };

    /// <summary>Returns the images of a box, and how they are put together.</summary>
    public BoxLook GetBoxMaterialInfo(string code) => BoxLook.All[Math.Clamp((int)LookOf(code), 0, BoxLook.All.Count - 1)];

    /// <summary>Returns the colour that stands for a type of box.</summary>
    public Color GetWinstreakRewardItemColor(string code, bool isLight = false)
    {
        var color = GetStoreBoxColorType(LookOf(code));
        return isLight ? Color.Mix(color, Color.White, 0.32f) : color;
    }

    public static Color GetStoreBoxColorType(STORE_BOX_TYPE type) => CommonCardResourceManager.GetStoreCardBallColorType(type);

    /// <summary>Returns the box's name that players see.</summary>
    public string GetRewardBoxName(string code) =>
        IsTutorialBox(code) ? game.GetText("tutorial_box") : FindType(code)?.boxName.Trim() ?? "";

    public string GetRewardBoxNameForAnalytics(string code) =>
        IsTutorialBox(code) ? "TutorialBox" : FindType(code)?.boxNameForAnalytics ?? "";

    /// <summary>Whether the code belongs to a box of the first lessons.</summary>
    public static bool IsTutorialBox(string code) => code.Contains("o00", StringComparison.Ordinal);

    STORE_BOX_TYPE LookOf(string code) => (STORE_BOX_TYPE)(FindType(IsTutorialBox(code) ? StandardBox : code)?.storeBoxType ?? 0);

    RewardBoxType? FindType(string code)
    {
        var type = Codes.GetSecondPartOfCodeSeperatedByDash(code);
        return game.rgVDDataHolder.rewardBoxTypes.Find(box => box.code == type);
    }
}
