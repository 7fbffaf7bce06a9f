namespace Rimvale.Rules;

/// <summary>
/// An update of a player's state, as a game orders it and the server does it. It arrives whatever happens to the connection or the game.
/// <code>
/// [Update(SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE, "upgradeCardLevel")]
/// public sealed record UpgradeCardRequest(int type, int entity_id) : UpdateRequest;
/// </code>
/// </summary>
public abstract record UpdateRequest : UpdateRequest<UpdateResult>;

/// <summary>An update that is answered with more than that it was done.</summary>
/// <typeparam name="TAnswer">What the server's handler returns and the game's callback gets.</typeparam>
public abstract record UpdateRequest<TAnswer> : StateUpdate where TAnswer : UpdateResult;

/// <summary>What all updates have in common, whatever their answer is.</summary>
public abstract record StateUpdate : StateRequest;

/// <summary>Tells the name of a <see cref="StateUpdate"/>.</summary>
public sealed class UpdateAttribute(string name) : StateRequestAttribute(name)
{
    /// <param name="type">The kind by which analytics know it. Others go by their names.</param>
    public UpdateAttribute(SERVER_UPDATE_REQUEST_TYPE type, string name) : this(name) => Kind = $"{type}";

    /// <summary>
    /// Whether the server may well refuse it, and who sent it tells the player why. If not, a refusal means that both sides no longer agree on what the
    /// player has, and the game begins anew.
    /// </summary>
    public bool MayBeRefused { get; init; }
}
