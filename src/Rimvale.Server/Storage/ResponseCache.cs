namespace Rimvale.Server;

/// <summary>
/// The responses to the players' requests that change data. If such a request arrives again, it isn't run again but gets the same response.
/// A game sends these requests one at a time, and repeats each until it gets a response. So only a game's last requests can arrive again,
/// however late. Older requests are recognised by the time in their nonces, and refused.
/// </summary>
static class ResponseCache
{
    /// <summary>The minimum number of responses to keep for each player, however old they are.</summary>
    const int Min = 100;

    /// <summary>
    /// How long responses are kept even if there are more than <see cref="Min"/>, in seconds. Their times come from the games, and the
    /// clock of a game that has never reached a server may be wrong. So responses with a time in the future are kept, too.
    /// </summary>
    const int Tolerance = 24 * 60 * 60;

    /// <summary>
    /// The maximum number of responses to keep for a player, so that nobody can fill the disk. No game changes data as often in a day.
    /// Above the maximum, only the responses closest in time to the newest one are kept. That is enough, because a game waits for one
    /// response at a time.
    /// </summary>
    const int Max = 2000;

    /// <summary>
    /// The maximum size of all responses to a player, in bytes. Above it, only the responses closest in time to the newest one are kept.
    /// </summary>
    const int MaxBytes = 1 << 21;

    /// <summary>The maximum size of one response, in bytes. Those to the game's own requests are far smaller.</summary>
    public const int Longest = 1 << 14;

    /// <summary>Returns the response to the same request if it has arrived before, otherwise null.</summary>
    /// <exception cref="RequestException">The request is so old that the server can't tell whether it has arrived before.</exception>
    public static Answer? Find(DataFile file, Caller caller, DateTimeOffset now)
    {
        var time = caller.Time;
        if (file.Read(
            "SELECT answer FROM answers WHERE account = $0 AND time = $1 AND proof = $2", static row => (byte[])row[0], caller.Id!, time,
            caller.Proof) is [var answer])
            return Answer.Json(answer);
        // Requests from before the time "forgotten" are refused, because their responses were deleted. If the server's clock was ahead for
        // a while, that time may be too late. So never refuse a request from the last 24 hours.
        var yesterday = now.ToUnixTimeSeconds() - Tolerance;
        return file.Read("SELECT forgotten FROM accounts WHERE id = $0", static row => row.GetInt64(0), caller.Id!) is [var forgotten]
            && time < Math.Min(forgotten, yesterday)
            ? throw new RequestException("The request is too old.", StatusCodes.Status410Gone)
            : null;
    }

    public static void Add(DataFile file, Caller caller, Answer answer, DateTimeOffset now)
    {
        var (account, time, yesterday) = (caller.Id!, caller.Time, now.ToUnixTimeSeconds() - Tolerance);
        if (answer.Body.Length > Longest) throw new RequestException("The response would be too long.");

        file.Execute("INSERT INTO answers (account, time, proof, answer) VALUES ($0, $1, $2, $3)", account,
            time, caller.Proof, answer.Body);
        if (file.Read(
            "SELECT time FROM answers WHERE account = $0 AND time < $1 ORDER BY time DESC LIMIT 1 OFFSET $2", static row => row.GetInt64(0),
            account, yesterday, Min) is [var last])
            Forget(file, account, last);
        if (file.Read("SELECT count(*), sum(length(answer)) FROM answers WHERE account = $0",
            static row => (row.GetInt64(0), row.GetInt64(1)), account)[0]
            is not ( > Max, _) and not (_, > MaxBytes)) return;
        file.Execute(
            """
            DELETE FROM answers WHERE account = $0 AND (time, proof) NOT IN
                (SELECT time, proof FROM answers WHERE account = $0 ORDER BY abs(time - $1), proof = $2 DESC LIMIT $3)
            """,
            account, time, caller.Proof, Min);
        file.Execute("UPDATE accounts SET forgotten = max(forgotten, $1) WHERE id = $0", account, yesterday);
    }

    static void Forget(DataFile file, string account, long before)
    {
        if (file.Execute("DELETE FROM answers WHERE account = $0 AND time < $1", account, before) > 0)
            file.Execute("UPDATE accounts SET forgotten = $1 WHERE id = $0", account, before);
    }
}
