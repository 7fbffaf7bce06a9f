/*
 * Turns the checked catalogue and the list of downloads into a zip of JSON files, and derives a
 * version number from their content. Write first builds the JSON of every file in memory, then
 * hashes and packs the files in the same order. The JSON is produced by reflection: WireForm gives
 * the properties with their wire attributes, and Write chooses for each value between numbered
 * keys, rows and plain text. WriteRows, WriteRow, WriteMembers and Write call each other, so rows
 * can contain further rows. No state is kept between two calls.
 */
using System.Buffers.Binary;
using System.Collections;
using System.Globalization;
using System.IO.Compression;
using System.Reflection;
using System.Security.Cryptography;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Rimvale.Rules.Catalogue;

/// <summary>The configuration as clients download it. Equal content gives equal bytes and an equal version.</summary>
public sealed record ConfigurationArchive(byte[] Zip, string Version);

/// <summary>The writer of the configuration archive. It can only write a catalogue without faults.</summary>
static class ArchiveWriter
{
    static readonly JsonWriterOptions Options = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static ConfigurationArchive Write(GameCatalogue catalogue, IReadOnlyList<Download> downloads)
    {
        // The order of this list counts: it determines both the order in the zip and the order in
        // which the hash takes in the contents, and so the version.
        var files = new List<(string Name, byte[] Content)> { (GameInfo.FileName, Json(json => WriteGame(json, catalogue, downloads))) };
        if (catalogue.News.Count > 0)
            files.Add((NewsInfo.FileName, Json(json => WriteNews(json, catalogue.News))));

        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        using var buffer = new MemoryStream();
        using (var zip = new ZipArchive(buffer, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, content) in files)
            {
                // Only the contents are hashed, not the names or the zip's own bytes, so the
                // version doesn't depend on how the compression works.
                hash.AppendData(content);
                var entry = zip.CreateEntry(name, CompressionLevel.Optimal);
                // A new entry would otherwise carry the current time, and equal content would give
                // different bytes on each run. 1980 is the earliest year that a zip can store.
                entry.LastWriteTime = new DateTimeOffset(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
                // The stream is closed at the end of each round, which is necessary because a zip
                // that is being created can have only one entry open at a time.
                using var stream = entry.Open();
                stream.Write(content);
            }
        // Takes the first four bytes of the hash as a number and clears the sign bit, so the
        // version lies between 0 and 2147483647. For example, the bytes FF FF FF FF give
        // 2147483647 instead of -1.
        var version = BinaryPrimitives.ReadInt32BigEndian(hash.GetHashAndReset()) & int.MaxValue;
        // The buffer may only be copied here, after the zip was disposed, because disposing it
        // writes the zip's directory at the end.
        return new(buffer.ToArray(), version.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// The inner using block ends before the buffer is copied, since the writer holds back text
    /// until it is flushed or disposed.
    /// </summary>
    static byte[] Json(Action<Utf8JsonWriter> write)
    {
        using var buffer = new MemoryStream();
        using (var json = new Utf8JsonWriter(buffer, Options))
            write(json);
        return buffer.ToArray();
    }

    static void WriteGame(Utf8JsonWriter json, GameCatalogue catalogue, IReadOnlyList<Download> downloads)
    {
        json.WriteStartObject();
        json.WriteStartArray("entityGroups");
        // A property with several group attributes is written once for each of them, and one
        // without any is left out. The order comes from WireForm, so that equal catalogues give
        // equal bytes.
        foreach (var property in WireForm.InOrder(typeof(GameCatalogue)))
            foreach (var group in property.GetCustomAttributes<GroupAttribute>())
                WriteGroup(json, group, property.GetValue(catalogue)!);
        json.WriteEndArray();
        json.WritePropertyName("masterValues");
        WriteRow(json, catalogue.MasterValues);
        json.WritePropertyName("tournamentTimings");
        WriteRow(json, new TournamentTimings { Rounds = catalogue.Tournament.Rounds });
        json.WritePropertyName("bundleAssets");
        WriteRows(json, downloads.Where(static file => file.IsArt));
        json.WritePropertyName("assets");
        WriteRows(json, downloads.Where(static file => !file.IsArt));
        json.WriteEndObject();
    }

    /// <summary>
    /// All news become offers of one single announcement, so the outer list has exactly one entry.
    /// </summary>
    static void WriteNews(Utf8JsonWriter json, IEnumerable<News> news)
    {
        json.WriteStartObject();
        json.WriteStartArray("announcements");
        json.WriteStartObject();
        json.WriteStartArray("offers");
        foreach (var note in news)
        {
            json.WriteStartObject();
            WriteMembers(json, note);
            json.WriteStartArray("ipadImage");
            // The list stays empty if there is no picture, but its key is still written. The name
            // is escaped for use in a link: "new court.png" becomes "new%20court.png".
            if (note.Picture is { } picture) json.WriteStringValue($"{NewsInfo.PicturePath}{Uri.EscapeDataString(picture)}");
            json.WriteEndArray();
            json.WriteEndObject();
        }
        json.WriteEndArray();
        json.WriteEndObject();
        json.WriteEndArray();
        json.WriteEndObject();
    }

    static void WriteGroup(Utf8JsonWriter json, GroupAttribute group, object content)
    {
        json.WriteStartObject();
        json.WriteString("code", group.Code);
        json.WriteStartArray("entities");
        // With a row key, the whole content goes below that key in one entity with the fixed code
        // "o1". Without one, a list gives an entity per entry, and a single object is wrapped in
        // an array so that it gives one entity.
        if (group.Rows is { } rows)
            WriteEntity(json, () =>
            {
                json.WriteString("code", "o1");
                Write(json, new WireAttribute(rows), content);
            });
        else
            foreach (var entry in content as IEnumerable ?? new[] { content })
                WriteEntity(json, () => WriteMembers(json, entry));
        json.WriteEndArray();
        json.WriteEndObject();
    }

    static void WriteEntity(Utf8JsonWriter json, Action members)
    {
        json.WriteStartObject();
        json.WriteString("status", "1");
        members();
        json.WriteEndObject();
    }

    static void WriteRow(Utf8JsonWriter json, object row)
    {
        json.WriteStartObject();
        // A dictionary's keys are already in the form that games expect, as with the levels of a
        // card, so they are written unchanged. Other rows are written through their wire
        // attributes.
        if (row is IReadOnlyDictionary<string, string> texts)
            foreach (var (key, text) in texts)
                json.WriteString(key, text);
        else
            WriteMembers(json, row);
        json.WriteEndObject();
    }

    /// <summary>
    /// Writes no braces, so that callers can put further keys into the same object, as the entities
    /// and the news do.
    /// </summary>
    static void WriteMembers(Utf8JsonWriter json, object entry)
    {
        foreach (var (key, text) in WireForm.ConstantsOf(entry.GetType()))
            json.WriteString(key, text);
        foreach (var (property, wire) in WireForm.MembersOf(entry.GetType()))
            Write(json, wire, property.GetValue(entry));
    }

    static void Write(Utf8JsonWriter json, WireAttribute wire, object? value)
    {
        // Numbers begin at 1, and a null item uses up its number. With the key "card{0}", the list
        // [a, null, b] gives card1 and card3, and card2 only if there is an IfNone text.
        if (wire.Key.Contains("{0}", StringComparison.Ordinal) && value is IEnumerable spread)
        {
            var number = 0;
            foreach (var item in spread)
            {
                var key = string.Format(CultureInfo.InvariantCulture, wire.Key, ++number);
                Write(json, new(key) { IfNone = wire.IfNone, Bare = wire.Bare }, item);
            }
        }
        else if (value is null)
        {
            if (wire.IfNone is { } none)
                json.WriteString(wire.Key, none);
        }
        else if (RowsOf(value) is { } rows)
        {
            json.WritePropertyName(wire.Key);
            WriteRows(json, rows);
        }
        else
            json.WriteString(wire.Key, WireForm.Text(value, wire.Bare));
    }

    static void WriteRows(Utf8JsonWriter json, IEnumerable rows)
    {
        json.WriteStartArray();
        foreach (var row in rows)
            if (RowsOf(row) is { } inner)
                WriteRows(json, inner);
            else
                WriteRow(json, row);
        json.WriteEndArray();
    }

    /// <summary>Returns the value if it is a list of objects, or a list of such lists. Otherwise returns null.</summary>
    static IEnumerable? RowsOf(object value) =>
        value is IEnumerable list and not string && ElementOf(value.GetType()) is { } element
        && (IsRow(element) || ElementOf(element) is { } inner && IsRow(inner))
            ? list
            : null;

    /// <summary>
    /// Decides whether values of a type become JSON objects. Types without wire members, such as
    /// numbers, count as plain values and end up as text.
    /// </summary>
    static bool IsRow(Type type) => WireForm.MembersOf(type).Length > 0 || type.IsAssignableTo(typeof(IReadOnlyDictionary<string, string>));

    /// <summary>
    /// The type itself is appended because GetInterfaces doesn't include it, and it can be
    /// IEnumerable&lt;T&gt; itself. The result is null for types that aren't generic sequences.
    /// </summary>
    static Type? ElementOf(Type type) => type.GetInterfaces().Append(type)
        .FirstOrDefault(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(IEnumerable<>))?.GetGenericArguments()[0];
}
