namespace Rimvale.Server;

/// <summary>The request by which games check whether they are online. They expect the answer 1.</summary>
static class Ping
{
    [RestCall("/ping.json", Access = Access.All)]
    static int Answer() => 1;
}
