using System.Globalization;

namespace Rimvale.Server;

/// <summary>The time by which the games measure everything.</summary>
static class ServerTime
{
    [RestCall(Access = Access.All)]
    static TimeAnswer Get(RequestContext context, TimeRequest request) => new(context.Now.ToUnixTimeMilliseconds());

    /// <summary>A moment as it travels: the milliseconds since 1970, as text.</summary>
    public static string Write(DateTimeOffset moment) => Write(moment.ToUnixTimeMilliseconds());

    public static string Write(long milliseconds) => milliseconds.ToString(CultureInfo.InvariantCulture);
}
