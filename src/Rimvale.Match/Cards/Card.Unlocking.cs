namespace Rimvale.Match;

// How a card waits in the hand. Depending on the rules, it unlocks after its side has scored enough points, or after some time.
public sealed partial class Card
{
    /// <summary>If the rules play cards automatically, an unlocked card is played after this time, in match seconds.</summary>
    const float AutoplayAfter = 1.25f;

    int _pointsOnTheirWay;
    float _cooldownLeft;

    public bool locked { get; private set; }

    // The points on the tug-of-war bar that the side must still gain before the card unlocks, and the points that were needed at first.
    public int neededScoreToUnlock { get; private set; }
    public int initialNeededScoreToUnlock { get; private set; }

    /// <summary>The whole time that the card must wait, in match seconds, or 0 if cards unlock by score.</summary>
    public float cooldownDuration { get; private set; }

    /// <summary>
    /// Whether a card of the opponent has frozen this one. It can't be played then, and neither time nor new points bring it closer to
    /// unlocking.
    /// </summary>
    public bool isFrozen { get; private set; }

    /// <summary>Whether a tutorial keeps the card from being played.</summary>
    public bool disabledForTutorial { get; set; }

    /// <summary>The match seconds since the card unlocked.</summary>
    public float timeSinceUnlock { get; private set; }

    bool PlaysItself => Side.IsOwn && gameManager.rules is { skillUnlockForCards: true, autoplayCards: true };

    /// <summary>How close the card is to unlocking, from 0 to 1.</summary>
    public float UnlockProgress =>
        !locked ? 1
        : cooldownDuration > 0 ? 1 - _cooldownLeft / cooldownDuration
        : 1 - (float)neededScoreToUnlock / initialNeededScoreToUnlock;

    /// <summary>Returns whether the card is unlocked, not yet played, and allowed by the tutorial. It may still be frozen.</summary>
    public bool IsUsable() => !didBeginActivation && !locked && !disabledForTutorial;

    public bool IsPressable() => IsUsable() && !isFrozen;

    /// <summary>Locks the card when it comes into the hand.</summary>
    /// <param name="isFirstUse">Whether this is the first card of its kind that its side gets in this match.</param>
    internal void Lock(bool isFirstUse)
    {
        if (gameManager.rules.skillUnlockForCards)
        {
            var wanted = gameManager.tutorialDriver?.GetCardUnlockScore() is > 0 and var scripted
                ? scripted
                : CardDataUtils.GetScoreNeededToUnlock(cardData);
            initialNeededScoreToUnlock = neededScoreToUnlock = wanted;
        }
        else
        {
            cooldownDuration = _cooldownLeft = MathF.Max(0, isFirstUse ? cardData.initialCooldownDuration : cardData.cooldownDuration);
        }
        locked = neededScoreToUnlock > 0 || _cooldownLeft > 0;
    }

    /// <summary>Brings the card closer to unlocking, because its side has scored.</summary>
    /// <param name="points">The points as the score display shows them.</param>
    internal void ApplyScoreForUnlock(int points)
    {
        if (!locked || isFrozen || cooldownDuration > 0 || _pointsOnTheirWay >= neededScoreToUnlock) return;
        if (!Side.IsOwn)
        {
            Land(points);
            return;
        }
        _pointsOnTheirWay += points;
        Object.Get<CardLook>().Receive(points, () =>
        {
            _pointsOnTheirWay -= points;
            Land(points);
        });
    }

    public void SetFrozen(bool isOn)
    {
        isFrozen = isOn;
        Changed.Listeners?.Invoke();
    }

    void Land(int points)
    {
        neededScoreToUnlock = Math.Max(0, neededScoreToUnlock - points);
        if (neededScoreToUnlock == 0) Unlock();
        else Changed.Listeners?.Invoke();
    }

    void UpdateLock(float matchSeconds)
    {
        if (!locked)
        {
            timeSinceUnlock += matchSeconds;
            // A frozen card, or one at the end of a round, isn't played automatically, as the player couldn't play it either.
            if (PlaysItself && timeSinceUnlock >= AutoplayAfter && IsPressable() && Match.playerInputEnabled) LocalActivate();
        }
        else if (cooldownDuration > 0 && !isFrozen && !Match.IsTimeUp())
        {
            _cooldownLeft = MathF.Max(0, _cooldownLeft - matchSeconds);
            if (_cooldownLeft == 0) Unlock();
        }
    }

    void Unlock()
    {
        if (!locked) return;
        locked = false;
        timeSinceUnlock = 0;
        gameManager.gameEventManager.NotifyCardUnlocked(this);
        Changed.Listeners?.Invoke();
    }
}
