namespace Rimvale.Server;

/// <summary>Tells games that they are online. They look for a 1.</summary>
static class Ping
{
    [RestCall("/ping.json", Access = Access.All)]
    static int Answer() => 1;
}
