using System.Net;
using System.Net.Sockets;

namespace Rimvale.Game;

/// <summary>The choice of a server's address for the match rooms and the chat, which use UDP.</summary>
static class UdpAddress
{
    /// <summary>
    /// Returns a host's IPv4 address, or its IPv6 address if the host has no other, or if this machine has no route to the other. Returns
    /// null if the host has no address.
    /// </summary>
    public static async Task<IPAddress?> Find(string host)
    {
        var addresses = await Dns.GetHostAddressesAsync(host);
        Array.Sort(addresses, static (one, other) => one.AddressFamily.CompareTo(other.AddressFamily));
        return Array.Find(addresses, HasRoute) ?? addresses.FirstOrDefault();
    }

    static bool HasRoute(IPAddress address)
    {
        try
        {
            // With UDP, this only looks for a route and sends nothing, so the port doesn't matter.
            using var socket = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            socket.Connect(address, 9);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
