namespace Rimvale.Match;

// The steps of a lesson that are about cards. If the event that such a step waits for can't happen any more, the step ends at once.
public sealed partial class GamePlayTutorialDriver
{
    // Real seconds.
    const float AfterCard = 0.5f;
    const float AfterUnlock = 0.75f;
    const float AfterUnlockAndThrow = 0.9f;
    const float AfterBox = 1;

    /// <summary>The player's card that was played last.</summary>
    Card? _activatedLocalCard;

    /// <summary>The card that the player has to play now.</summary>
    Card? _displayedCard;

    CardHolder LocalHand => _gameManager.hudManager.rightCardHolder;

    CardHolder EnemyHand => _gameManager.hudManager.leftCardHolder;

    void ListenToCards()
    {
        var events = _gameManager.gameEventManager;
        Listen(events.OnCardUnlocked, card =>
        {
            if (!card.isEnemyCard && Goal == RGTutorialStepGoal.SkillUnlockCard) Run(PassAfterUnlock(currentStep!));
        });
        Listen(events.OnCardActivated, card =>
        {
            if (!card.isEnemyCard) _activatedLocalCard = card;
            if (Goal != (card.isEnemyCard ? RGTutorialStepGoal.OpponentPlayCard : RGTutorialStepGoal.ActivateCard)) return;
            if (!card.isEnemyCard) _textHelper.FadeOutBlackLayer();
            Run(PassAfter(AfterCard, currentStep!));
        });
        Listen(events.OnCardDeactivated, card =>
        {
            if (card.isEnemyCard && Goal == RGTutorialStepGoal.WaitForOpponentCardDeactivate) Run(PassAfter(AfterCard, currentStep!));
        });
    }

    /// <summary>Prevents the player from playing cards, and ends the step when the first card is unlocked.</summary>
    /// <returns>Whether there is a card to wait for.</returns>
    bool WaitForUnlock(TutorialStep step)
    {
        foreach (var card in LocalHand.Cards) card.disabledForTutorial = true;
        if (LocalHand.Cards.Any(static card => !card.locked)) Run(PassAfterUnlock(step));
        return LocalHand.Cards.Any();
    }

    /// <summary>Pauses the match until the player has played a card.</summary>
    /// <returns>Whether there is a card to play.</returns>
    bool OfferCard()
    {
        _displayedCard = LocalHand.Cards.FirstOrDefault();
        if (_displayedCard is null) return false;
        PauseGame();
        _textHelper.TapOn(_displayedCard.Object);
        return true;
    }

    bool TapOnOfferedCard(RGTouchInput.TouchGesture touch)
    {
        if (_displayedCard is not { } card || touch.pickedObject != card.Object) return false;
        _displayedCard = null;
        card.disabledForTutorial = false;
        _textHelper.StopTapping();
        ResumeGame();
        _gameManager.ForcePlayCard(card.GetUniqueCardId(), _gameManager.Own, context: null);
        return true;
    }

    /// <returns>Whether the opponent plays a card, now or later.</returns>
    bool LetOpponentPlayCard()
    {
        if (_gameManager.botPlayer is not { } bot) return false;
        if (!currentTutorial.dontLetBotPlayCards) return EnemyHand.Cards.Any();
        bot.ForcePlayCard();
        return _gsm.EnemyPlayerState.activeCards.Count > 0;
    }

    /// <summary>Celebrates the win, and then opens a box for the player.</summary>
    void OpenBox(TutorialStep step)
    {
        playingGame = _gsm.playerInputEnabled = _gsm.enemyInputEnabled = false;
        CleanUpBalls();
        _gameManager.animationManager.Continue = () =>
        {
            // Hide the winner's banner, or the player would see it a second time when the box closes.
            _gameManager.animationManager.Object.IsOn = false;
            _gameManager.metaGameAdapter.OpenTutorialBox(() => Run(PassAfter(AfterBox, step)));
        };
        _gameManager.metaStateHelper.Celebrate(hasWon: true);
    }

    IEnumerator<Wait> PassAfter(float realSeconds, TutorialStep step)
    {
        yield return Wait.RealSeconds(realSeconds);
        if (currentStep == step) MoveToNextStep(true);
    }

    /// <summary>Ends a step after a card was unlocked. If the player is dragging a ball, they can finish the throw first.</summary>
    IEnumerator<Wait> PassAfterUnlock(TutorialStep step)
    {
        yield return Wait.RealSeconds(AfterUnlock);
        if (_gameManager.inputHelper.GetIsDragging())
        {
            yield return Wait.Until(() => !_gameManager.inputHelper.GetIsDragging());
            yield return Wait.RealSeconds(AfterUnlockAndThrow);
        }
        if (currentStep == step) MoveToNextStep(true);
    }
}
