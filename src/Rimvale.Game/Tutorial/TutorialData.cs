using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The steps of all lessons. They ship with the game.</summary>
public sealed record TutorialData
{
    public List<TutorialStep> slingShot { get; set; } = [];
    public List<TutorialStep> scoring { get; set; } = [];
    public List<TutorialStep> firstOpponent { get; set; } = [];
    public List<TutorialStep> powerCard { get; set; } = [];
    public List<TutorialStep> weekly_leagues { get; set; } = [];
    public List<TutorialStep> quests { get; set; } = [];
    public List<TutorialStep> post_match { get; set; } = [];
    public List<TutorialStep> open_shoe_box { get; set; } = [];
    public List<TutorialStep> bot_game { get; set; } = [];
    public List<TutorialStep> first_pvp { get; set; } = [];

    /// <param name="file">The content of a file from the folder "DataFiles".</param>
    public static TutorialData Read(byte[] file) => JsonSerializer.Deserialize(file, TutorialFormat.Default.TutorialData)!;

    /// <summary>The steps of a lesson, in order.</summary>
    public IReadOnlyList<TutorialStep> this[TutorialType lesson] => lesson switch
    {
        TutorialType.SLINGSHOT => slingShot,
        TutorialType.SCORING_TIMER => scoring,
        TutorialType.FIRST_OPPONENT => firstOpponent,
        TutorialType.POWER_CARD => powerCard,
        TutorialType.WEEKLY_LEAGUES => weekly_leagues,
        TutorialType.QUESTS => quests,
        TutorialType.POST_MATCH => post_match,
        TutorialType.OPEN_SHOE_BOX => open_shoe_box,
        TutorialType.BOT_GAME => bot_game,
        TutorialType.FIRST_PVP => first_pvp,
        _ => [],
    };
}

[JsonSourceGenerationOptions(IncludeFields = true, PropertyNameCaseInsensitive = true, UseStringEnumConverter = true)]
[JsonSerializable(typeof(TutorialData))]
sealed partial class TutorialFormat : JsonSerializerContext;
