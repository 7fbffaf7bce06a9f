namespace Rimvale.Rules;

/// <summary>
/// Tells how far a new player has come with their lessons: that one is finished, or that somebody failed and goes back.
/// </summary>
/// <param name="tutorial_step">The number of the <see cref="TutorialType"/> that is finished. Without one, a lesson failed, and the rest tells what changed.</param>
/// <param name="cards">The cards that were played, joined by ","; a blank for none.</param>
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
