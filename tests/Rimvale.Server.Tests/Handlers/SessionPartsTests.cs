using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class SessionPartsTests : IDisposable
{
    readonly TestServer _server = new();
    int _last;

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task The_whole_session_of_a_player_is_restored_after_a_restart()
    {
        using var client = _server.Connect();
        var id = await client.AddPlayer();
        var given = new List<string>();
        await _server.Look(id, player =>
        {
            foreach (var property in typeof(Player).GetProperties().Where(static property => IsOfSession(property.PropertyType)))
                property.SetValue(player, Make(property.PropertyType));
            // The server resets the number of available videos after a day, so let that day begin now.
            player.specialStats.video_reward_start_time = _server.Now.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
            foreach (var property in typeof(Player).GetProperties().Where(static property => IsOfSession(property.PropertyType)))
                List(property.GetValue(player)!, given);
            return true;
        });
        _server.Restart();

        using var later = _server.Connect();
        var session = await later.Ask(id, TestClient.SessionQuery);
        var found = new List<string>();
        // The open challenges aren't saved with the player.
        foreach (var part in TestClient.SessionParts.Where(static part => part != typeof(EventsInfo)))
            List(session[SessionPartAttribute.Of(part).Query].Deserialize(part)!, found);
        Assert.Equal(given.Order(), found.Order());
    }

    /// <summary>
    /// Whether the type is a part of the session, or a list of records in such a part. Lists of texts and numbers don't count, because they
    /// may belong to anything.
    /// </summary>
    static bool IsOfSession(Type type) => TestClient.SessionParts.Any(part => part == type
        || type.IsGenericType && type.GetGenericArguments() is [{ IsClass: true } entry] && entry != typeof(string)
            && part.GetProperties().Any(property => property.PropertyType == type));

    /// <summary>Returns a new value of the type, different from all values that were returned before.</summary>
    object Make(Type type)
    {
        if (type == typeof(string)) return $"{++_last}";
        if (type == typeof(float)) return ++_last + 0.5f;
        if (type == typeof(int) || type == typeof(long)) return Convert.ChangeType(++_last, type, CultureInfo.InvariantCulture);
        if (type.IsEnum) return Enum.ToObject(type, ++_last);
        if (type.IsAssignableTo(typeof(IList)))
        {
            var list = (IList)Activator.CreateInstance(type)!;
            list.Add(Make(type.GetGenericArguments()[0]));
            return list;
        }
        var constructor = type.GetConstructors()[0];
        var made = constructor.Invoke([.. constructor.GetParameters().Select(parameter => Make(parameter.ParameterType))]);
        foreach (var property in RecordQuestion.GetParts(type).Where(static property => property.CanWrite))
            property.SetValue(made, property.PropertyType == typeof(bool) ? !(bool)property.GetValue(made)! : Make(property.PropertyType));
        return made;
    }

    static void List(object value, List<string> values)
    {
        if (value is string or ValueType)
        {
            values.Add($"{value}");
            return;
        }
        if (value is IList list)
        {
            foreach (var item in list) List(item, values);
            return;
        }
        foreach (var property in RecordQuestion.GetParts(value.GetType()))
        {
            var inner = property.GetValue(value)!;
            if (inner is string or ValueType) values.Add($"{value.GetType().Name}.{property.Name} = {inner}");
            else List(inner, values);
        }
    }
}
