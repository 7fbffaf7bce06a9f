using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Plays the opponent's side when nobody else does.</summary>
public sealed class BotPlayer : Component
{
    public void Init(GameManager gameManager)
    {
    }

    public List<MultiplayerCardData> GetCardDatas() => [];

    public void UpdateWithDelta(float gameSeconds)
    {
    }

    public void InputStateChanged(bool isOn)
    {
    }
}
