namespace Rimvale.Rules;

/// <summary>
/// A request to update the player's state, defined once for the game and the server. The game saves the request, and sends it until the
/// server responds, even if the connection is lost or the game is closed in between.
/// <code>
/// [Update(SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE, "upgradeCardLevel")]
/// public sealed record UpgradeCardRequest(int type, int entity_id) : UpdateRequest;
/// </code>
/// </summary>
public abstract record UpdateRequest : UpdateRequest<UpdateResult>;

/// <summary>An update whose response contains more than a confirmation.</summary>
/// <typeparam name="TAnswer">What the server's handler returns and the game's callback gets.</typeparam>
public abstract record UpdateRequest<TAnswer> : StateUpdate where TAnswer : UpdateResult;

/// <summary>The base of all updates, whatever their response contains.</summary>
public abstract record StateUpdate : StateRequest;

/// <summary>The name under which a <see cref="StateUpdate"/> is sent.</summary>
public sealed class UpdateAttribute(string name) : StateRequestAttribute(name)
{
    /// <param name="type">The kind of update, which is its name in analytics. Updates without a kind go by their own name.</param>
    public UpdateAttribute(SERVER_UPDATE_REQUEST_TYPE type, string name) : this(name) => Kind = $"{type}";

    /// <summary>
    /// Whether the server may refuse the update although nothing is wrong. The sender then explains the refusal to the player. For other
    /// updates, a refusal means that the game and the server disagree about what the player has, so the game reloads everything from the
    /// server.
    /// </summary>
    public bool MayBeRefused { get; init; }
}
