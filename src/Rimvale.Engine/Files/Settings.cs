using System.Globalization;
using System.Text.Json;

namespace Rimvale.Engine;

/// <summary>Small values that the game saves on this machine, by name. Changes are written at the end of the frame.</summary>
public sealed class Settings
{
    const string FileName = "settings.json";

    readonly PlayerFolder _folder;
    readonly Dictionary<string, string> _values;
    bool _isChanged;

    internal Settings(PlayerFolder folder)
    {
        _folder = folder;
        _values = folder.Read(FileName, static bytes => JsonSerializer.Deserialize<Dictionary<string, string>>(bytes)!) ?? [];
    }

    public bool Has(string name) => _values.ContainsKey(name);

    /// <summary>Returns the value, or <paramref name="otherwise"/> if it is missing or isn't a whole number.</summary>
    public int GetInt(string name, int otherwise = 0) =>
        int.TryParse(_values.GetValueOrDefault(name), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public float GetFloat(string name, float otherwise = 0) =>
        float.TryParse(_values.GetValueOrDefault(name), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public string GetText(string name, string otherwise = "") => _values.GetValueOrDefault(name, otherwise);

    public void Set(string name, int value) => Set(name, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string name, float value) => Set(name, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string name, string value)
    {
        if (_values.GetValueOrDefault(name) == value) return;
        _values[name] = value;
        _isChanged = true;
    }

    public void Delete(string name) => _isChanged |= _values.Remove(name);

    public void DeleteAll()
    {
        _isChanged |= _values.Count > 0;
        _values.Clear();
    }

    internal void Save()
    {
        if (!_isChanged) return;
        _isChanged = false;
        try
        {
            _folder.Write(FileName, JsonSerializer.SerializeToUtf8Bytes(_values));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Go on: a full disk is no reason to end a match.
            Log.Error($"The settings can't be saved: {error.Message}");
        }
    }
}
