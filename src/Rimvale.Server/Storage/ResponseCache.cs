namespace Rimvale.Server;

/// <summary>
/// The answers to the changes that players ordered, so that one that comes again is answered again and not done again. A game sends its
/// changes one after the other and each until it is answered, so only the last ones can come again, however late. All older ones are refused
/// by the time in their nonces.
/// </summary>
static class ResponseCache
{
    /// <summary>So many are kept at least.</summary>
    const int Fewest = 100;

    /// <summary>
    /// A game that never heard from a server takes its times from a clock that may be wrong. What lies within a day is kept, and so is what
    /// seems to come from the future.
    /// </summary>
    const int Tolerance = 24 * 60 * 60;

    /// <summary>
    /// No game orders as many changes in a day, nor do their answers take as many bytes. Whoever does so by hand can fill no disk. Those around the newest
    /// stay, and with them all that a game may still send again: it has only one change on its way.
    /// </summary>
    const int Most = 2000;
    const int MostBytes = 1 << 21;

    /// <summary>An update gives back little, unless somebody asks for the same part again and again.</summary>
    const int Longest = 1 << 14;

    /// <summary>The answer to an earlier request that was the same.</summary>
    /// <exception cref="RequestException">The request is so old that nobody knows whether it was done.</exception>
    public static Answer? Find(DataFile file, Caller caller, DateTimeOffset now)
    {
        var time = caller.Time;
        if (file.Read(
            "SELECT answer FROM answers WHERE account = $0 AND time = $1 AND proof = $2", static row => (byte[])row[0], caller.Id!, time,
            caller.Proof) is [var answer])
            return Answer.Json(answer);
        // The clock may have been ahead for a while. Only what isn't of today can be too old.
        var yesterday = now.ToUnixTimeSeconds() - Tolerance;
        return file.Read("SELECT forgotten FROM accounts WHERE id = $0", static row => row.GetInt64(0), caller.Id!) is [var forgotten]
            && time < Math.Min(forgotten, yesterday)
            ? throw new RequestException("The request is too old.", StatusCodes.Status410Gone)
            : null;
    }

    public static void Add(DataFile file, Caller caller, Answer answer, DateTimeOffset now)
    {
        var (account, time, yesterday) = (caller.Id!, caller.Time, now.ToUnixTimeSeconds() - Tolerance);
        if (answer.Body.Length > Longest) throw new RequestException("The update asks for too much.");

        file.Execute("INSERT INTO answers (account, time, proof, answer) VALUES ($0, $1, $2, $3)", account,
            time, caller.Proof, answer.Body);
        if (file.Read(
            "SELECT time FROM answers WHERE account = $0 AND time < $1 ORDER BY time DESC LIMIT 1 OFFSET $2", static row => row.GetInt64(0),
            account, yesterday, Fewest) is [var last])
            Forget(file, account, last);
        if (file.Read("SELECT count(*), sum(length(answer)) FROM answers WHERE account = $0",
            static row => (row.GetInt64(0), row.GetInt64(1)), account)[0]
            is not ( > Most, _) and not (_, > MostBytes)) return;
        file.Execute(
            """
            DELETE FROM answers WHERE account = $0 AND (time, proof) NOT IN
                (SELECT time, proof FROM answers WHERE account = $0 ORDER BY abs(time - $1), proof = $2 DESC LIMIT $3)
            """,
            account, time, caller.Proof, Fewest);
        file.Execute("UPDATE accounts SET forgotten = max(forgotten, $1) WHERE id = $0", account, yesterday);
    }

    static void Forget(DataFile file, string account, long before)
    {
        if (file.Execute("DELETE FROM answers WHERE account = $0 AND time < $1", account, before) > 0)
            file.Execute("UPDATE accounts SET forgotten = $1 WHERE id = $0", account, before);
    }
}
