using System.Globalization;

namespace Rimvale.Server;

/// <summary>The server's clock, by which all games measure time.</summary>
static class ServerTime
{
    [RestCall(Access = Access.All)]
    static TimeAnswer Get(RequestContext context, TimeRequest request) => new(context.Now.ToUnixTimeMilliseconds());

    /// <summary>Returns a time as text, in milliseconds since 1970.</summary>
    public static string Write(DateTimeOffset moment) => Write(moment.ToUnixTimeMilliseconds());

    public static string Write(long milliseconds) => milliseconds.ToString(CultureInfo.InvariantCulture);
}
