namespace Rimvale.Server;

/// <summary>
/// The error of a request that can't be answered until an overdue change is applied. The server applies it, then repeats the request.
/// </summary>
sealed class OverdueException(Action<RequestContext> update) : Exception
{
    public Action<RequestContext> Update => update;
}
