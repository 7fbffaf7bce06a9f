namespace Rimvale.Server;

/// <summary>What is asked for has come due and isn't done yet. It is done now, and then the question is asked again.</summary>
sealed class OverdueException(Action<RequestContext> update) : Exception
{
    public Action<RequestContext> Update => update;
}
