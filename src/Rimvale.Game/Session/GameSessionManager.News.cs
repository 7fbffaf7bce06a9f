namespace Rimvale.Game;

// Cards and balls that the player hasn't looked at yet.
partial class GameSessionManager
{
    /// <summary>Whether the player has a card or ball that they haven't looked at yet.</summary>
    public bool IsBallOrCardUnlockedRecently(string code, bool isCard) => NewOnes(isCard).Exists(item => item.ObjectCode == code);

    /// <summary>The player has looked at a card or ball.</summary>
    public void removeCardNotificationFromList(string code, bool isCard)
    {
        if (NewOnes(isCard).RemoveAll(item => item.ObjectCode == code) == 0) return;
        SaveUserLocalDB();
        onCollectionChanged.Tell?.Invoke();
    }

    List<InGameNoficationModel> NewOnes(bool isCard)
    {
        var known = userLocalDB.gameLocalData.inGameNotifications;
        return isCard ? known.unlockedCards : known.unlockedBalls;
    }
}
