namespace Rimvale.Game;

/// <summary>The player's quests, and how far they are.</summary>
public sealed class PlayerQuests(MainGameHandler game)
{
    readonly KnownPart<QuestsInfo> _quests = game.sessionParts.Take(new QuestsInfo([]));

    public List<UserQuests> All => _quests.Known.quest;
}
