namespace Rimvale.Match;

// How it waits in the hand. Where cards unlock by score, each basket of its side brings it nearer; elsewhere time does.
public sealed partial class Card
{
    /// <summary>Match seconds until a card plays itself, where cards do.</summary>
    const float AutoplayAfter = 1.25f;

    int _pointsOnTheirWay;
    float _cooldownLeft;

    public bool locked { get; private set; }

    /// <summary>The displayed points that it still needs, and what it needed at first.</summary>
    public int neededScoreToUnlock { get; private set; }
    public int initialNeededScoreToUnlock { get; private set; }

    /// <summary>What it waits in all, in match seconds; 0 where cards unlock by score.</summary>
    public float cooldownDuration { get; private set; }

    /// <summary>Whether a card of the opponent keeps it from being played, and from coming any nearer to it.</summary>
    public bool isFrozen { get; private set; }

    /// <summary>Whether a lesson keeps it from being played.</summary>
    public bool disabledForTutorial { get; set; }

    /// <summary>The match seconds since it unlocked.</summary>
    public float timeSinceUnlock { get; private set; }

    bool PlaysItself => Side.IsOwn && gameManager.rules is { skillUnlockForCards: true, autoplayCards: true };

    /// <summary>How near it is to unlocking, from 0 to 1.</summary>
    public float UnlockProgress =>
        !locked ? 1
        : cooldownDuration > 0 ? 1 - _cooldownLeft / cooldownDuration
        : 1 - (float)neededScoreToUnlock / initialNeededScoreToUnlock;

    /// <summary>Whether it is ready to be played.</summary>
    public bool IsUsable() => !didUse && !locked && !disabledForTutorial;

    public bool IsPressable() => IsUsable() && !didBeginActivation && !isFrozen;

    /// <summary>Locks it as it comes into the hand.</summary>
    /// <param name="isFirstUse">Whether its side hasn't had such a card in this match.</param>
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

    /// <summary>Its side has scored.</summary>
    /// <param name="points">What the display shows for it.</param>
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
        Changed.Tell?.Invoke();
    }

    void Land(int points)
    {
        neededScoreToUnlock = Math.Max(0, neededScoreToUnlock - points);
        if (neededScoreToUnlock == 0) Unlock();
        else Changed.Tell?.Invoke();
    }

    void UpdateLock(float matchSeconds)
    {
        if (!locked)
        {
            timeSinceUnlock += matchSeconds;
            // Ice and the end of a round keep it waiting as they would the player.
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
        Changed.Tell?.Invoke();
    }
}
