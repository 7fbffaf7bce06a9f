namespace Rimvale.Rules;

/// <summary>A request that reports a new player's progress in the tutorial: a lesson was finished, or the player failed one.</summary>
/// <param name="tutorial_step">The number of the <see cref="TutorialType"/> that was finished. Null if the player failed a lesson: then the
/// other values contain what has changed.</param>
/// <param name="cards">The cards that were played, joined by ",", or a space if there were none.</param>
/// <param name="entity_id">The court of the lesson's match.</param>
[Update(SERVER_UPDATE_REQUEST_TYPE.TUTORIAL, "updateTutorialStepsInfoD")]
public sealed record LessonRequest(
    int? tutorial_step = null,
    string? cards = null,
    int? entity_id = null,
    int? match_result = null,
    int? total_game_points = null,
    int? total_booster_cards_used = null,
    bool? sling_shot = null,
    bool? scoring = null,
    bool? first_opponent = null,
    int? scoringTimerFails = null,
    int? firstOpponentFails = null,
    int? powerCardFails = null) : UpdateRequest;
