namespace Rimvale.Server;

/// <summary>
/// The id by which games recognise this server, whatever its address is. It is stored with the players, so a moved or restored server keeps
/// it, and a server that starts with no data has a new one.
/// </summary>
static class ServerIdentity
{
    public static string Read(DataFile file) => file.Read("SELECT id FROM server", static row => row.GetString(0))[0];

    /// <summary>Creates the id, unless the data already contain one.</summary>
    public static void Create(DataFile file) =>
        file.Execute("INSERT INTO server (number, id) VALUES (1, $0) ON CONFLICT (number) DO NOTHING", Guid.NewGuid().ToString("N"));
}
