/*
 * Reads the JSON files of a folder into a catalogue by reflection: the properties of the
 * catalogue's classes determine which files, keys and types are expected. Read opens the files one
 * by one and goes down through ReadFile, ReadRecord and ReadValue, where lists, dictionaries and
 * nested rows lead back to ReadValue or ReadRecord. References are only collected on the way, and
 * Link resolves them once the files are read. Faults are gathered along with notes on which files
 * were lost and which entries are broken or unsure. The checker uses these notes afterwards
 * through IsRead, IsFullyRead and IsLost.
 */
using System.Collections;
using System.ComponentModel.DataAnnotations;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The reader of the catalogue's files. It notes each fault with its location and goes on with the next value, so that one run finds as
/// many as possible.
/// </summary>
sealed partial class CatalogueReader(string folder)
{
    /// <summary>
    /// People write these files by hand, so comments and trailing commas are accepted. A key that
    /// occurs twice makes the parser throw, and the whole file counts as lost. Otherwise a table
    /// could get two entries with the same name.
    /// </summary>
    static readonly JsonDocumentOptions Options = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    /// <summary>Rejects bytes that aren't valid UTF-8. Otherwise players would see a replacement character for each of them.</summary>
    static readonly UTF8Encoding StrictUtf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    /// <summary>
    /// Both forms are read as UTC. A day without a time means its midnight.
    /// </summary>
    static readonly string[] Times = ["yyyy-MM-dd", "yyyy-MM-dd HH:mm"];

    /// <summary>
    /// The references in the order of reading, each with the location to blame if it leads nowhere.
    /// They wait here because their target may be in a file that is read later.
    /// </summary>
    readonly List<(Ref Mention, Place Place)> _mentions = [];
    /// <summary>
    /// The files that couldn't be opened or parsed, with the type of entry they would have
    /// contained. Link uses the type to tell a wrong reference from one whose target was lost.
    /// </summary>
    readonly Dictionary<string, Type> _lost = [];
    /// <summary>
    /// The entries with a fault in one of their own values. As the key has no path, a fault in an
    /// inner row marks the whole entry around it.
    /// </summary>
    readonly HashSet<(string File, string Entry)> _broken = [];
    /// <summary>
    /// The entries that are linked to a broken one. Filled at the end of Link.
    /// </summary>
    readonly HashSet<(string File, string Entry)> _unsure = [];
    readonly NullabilityInfoContext _nullability = new();
    /// <summary>
    /// Compares by reference, so that two rows with equal values keep their own locations, and so
    /// that an entry can be added before its values are filled in.
    /// </summary>
    readonly Dictionary<Entry, Place> _places = new(ReferenceEqualityComparer.Instance);

    /// <summary>
    /// Receives the faults of both the reader and the checker.
    /// </summary>
    public List<CatalogueFault> Faults { get; } = [];

    /// <summary>All entries that were read, including the rows inside other entries.</summary>
    public IEnumerable<Entry> Entries => _places.Keys;

    /// <summary>The location of a value. The key is a path inside the entry.</summary>
    readonly record struct Place(string File, string Entry = "", string Key = "")
    {
        /// <summary>
        /// Puts a dot only between two parts that aren't empty: "fee" below the entry itself is
        /// "fee", and "count" below "boxes[0]" is "boxes[0].count".
        /// </summary>
        public Place Below(string key) => this with { Key = Key.Length == 0 || key.Length == 0 ? Key + key : $"{Key}.{key}" };
        public Place At(int index) => this with { Key = $"{Key}[{index}]" };
    }

    public GameCatalogue Read()
    {
        var catalogue = new GameCatalogue();
        var files = GameCatalogue.Files.ToDictionary(property => FileOf(property.Name));
        foreach (var path in Directory.EnumerateFiles(folder, "*.json"))
            if (!files.ContainsKey(Path.GetFileName(path)))
                Note(Path.GetFileName(path), "isn't a file of the catalogue");
        // If a file can't be opened, its property keeps the value it has in a new catalogue. The
        // document is disposed right after reading, so no JsonElement may be kept beyond that.
        foreach (var (file, property) in files)
            if (Open(file) is { } root)
                using (root)
                    property.SetValue(catalogue, ReadFile(property.PropertyType, root.RootElement, file));
            else
                _lost[file] = property.PropertyType.GetGenericArguments() is [var entry] ? entry : property.PropertyType;
        // Has to come last, because an entry may refer to one in any other file.
        Link(catalogue);
        return catalogue;
    }

    /// <summary>
    /// Derives the name from the property: "CardRarities" becomes "card-rarities.json". Renaming a
    /// property of the catalogue therefore renames its file.
    /// </summary>
    public static string FileOf(string property) => $"{Dashed(property)}.json";

    /// <summary>Whether all of the entry's own values could be read.</summary>
    public bool IsRead(Entry entry) => _places.TryGetValue(entry, out var place) && !_broken.Contains((place.File, place.Entry));

    /// <summary>Whether the entry and all entries that it refers to could be read, so that their values can be compared.</summary>
    public bool IsFullyRead(Entry entry) => IsRead(entry) && !_unsure.Contains((_places[entry].File, _places[entry].Entry));

    /// <summary>Whether the file is missing or couldn't be read at all.</summary>
    public bool IsLost(string file) => _lost.ContainsKey(file);

    /// <summary>Adds a fault in an entry that was read.</summary>
    public void Note(Entry entry, string key, string problem)
    {
        // Unlike the private form for places, this doesn't mark the entry as broken, so that the
        // checker can go on examining it. An entry that this reader didn't read makes the lookup
        // throw.
        var place = _places[entry].Below(key);
        Faults.Add(new(place.File, place.Entry, place.Key, problem));
    }

    /// <summary>
    /// Adds a fault that concerns a whole file. Does nothing if the file couldn't be read, because that fault was already added.
    /// </summary>
    public void Note(string file, string problem)
    {
        if (!_lost.ContainsKey(file))
            Faults.Add(new(file, "", "", problem));
    }

    /// <summary>
    /// For faults found while reading: it also marks the entry as broken, which keeps it out of
    /// later comparisons.
    /// </summary>
    void Note(Place place, string problem)
    {
        Faults.Add(new(place.File, place.Entry, place.Key, problem));
        _broken.Add((place.File, place.Entry));
    }

    /// <summary>
    /// Returns null after noting why the file can't be used. Read marks the file as lost only after
    /// that, because Note ignores faults of files that are already lost.
    /// </summary>
    JsonDocument? Open(string file)
    {
        try
        {
            return JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, file), StrictUtf8), Options);
        }
        catch (DecoderFallbackException)
        {
            Note(file, "must be saved as UTF-8");
        }
        catch (IOException error)
        {
            Note(file, error is FileNotFoundException ? "is missing" : error.Message);
        }
        catch (JsonException error)
        {
            Faults.Add(CatalogueFault.Of(file, error));
        }
        return null;
    }

    /// <summary>
    /// A table has its entries under their names. A file with a single record has no entry name, so
    /// its location consists of the file and the key alone.
    /// </summary>
    object? ReadFile(Type type, JsonElement json, string file) =>
        type.IsAssignableTo(typeof(IList)) ? ReadTable(type, json, file) : ReadRecord(type, json, new(file));

    /// <summary>
    /// The position is the number of entries added so far plus one, so an entry that isn't an
    /// object takes no position. If the second of three is left out, the third gets position 2,
    /// which matches its place in the table.
    /// </summary>
    IList ReadTable(Type type, JsonElement json, string file)
    {
        var table = (IList)Activator.CreateInstance(type)!;
        if (json.ValueKind != JsonValueKind.Object)
            Note(file, "must be an object with an entry under every key");
        else
            foreach (var member in json.EnumerateObject())
                if (ReadRecord(type.GetGenericArguments()[0], member.Value, new(file, member.Name), table.Count + 1) is { } entry)
                    table.Add(entry);
        return table;
    }

    /// <summary>
    /// Returns null only if the JSON isn't an object. Other faults are noted, and the record is
    /// returned with the values that could be read.
    /// </summary>
    Entry? ReadRecord(Type type, JsonElement json, Place place, int position = 1)
    {
        if (json.ValueKind != JsonValueKind.Object)
        {
            Note(place, "must be an object");
            return null;
        }
        var record = (Entry)Activator.CreateInstance(type)!;
        record.Position = position;
        // Only an entry directly in a file is named after its key. Inner rows have a path and get
        // no name here.
        if (place.Key.Length == 0)
            record.Id = place.Entry;
        // Entered before the values are read, so a record with faults has a location too. IsRead
        // therefore also looks at the broken entries.
        _places[record] = place;

        // Only properties with a public setter can be given in a file. Others are treated like
        // unknown keys.
        var properties = type.GetProperties()
            .Where(property => property.SetMethod is { IsPublic: true })
            .ToDictionary(property => Cased(property.Name));
        // Each key that is found is removed from the dictionary, so what remains afterwards is
        // what the file doesn't have. A key with a bad value is removed too, and isn't also
        // reported as missing.
        foreach (var member in json.EnumerateObject())
            if (!properties.Remove(member.Name, out var property))
                Note(place.Below(member.Name), "isn't a known key");
            else if (ReadValue(property, property.PropertyType, member.Value, place.Below(member.Name)) is { } value)
                property.SetValue(record, value);
        // Creating the record by reflection gets round the compiler's check of required members,
        // so it is done here.
        foreach (var (key, property) in properties)
            if (property.IsDefined(typeof(RequiredMemberAttribute)))
                Note(place.Below(key), "is missing");
        return record;
    }

    /// <summary>
    /// Returns null only after noting a fault. The property is passed down along with the element
    /// type, so that its range and its required mark also apply to the items of a list or
    /// dictionary.
    /// </summary>
    object? ReadValue(PropertyInfo property, Type type, JsonElement json, Place place)
    {
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IReadOnlyList<>))
            return ReadList(property, type.GetGenericArguments()[0], json, place);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IReadOnlyDictionary<,>))
            return ReadDictionary(property, type.GetGenericArguments()[1], json, place);
        if (type.IsAssignableTo(typeof(Entry)))
            return ReadRecord(type, json, place);
        try
        {
            // The parsers throw a FormatException with a text for the catalogue's authors, and the
            // catch below adds the location that they don't know.
            var value = ReadScalar(Nullable.GetUnderlyingType(type) ?? type, json, property.IsDefined(typeof(RequiredMemberAttribute)));
            CheckBounds(property, value);
            // An item with a count contains a reference of its own, which must be linked as well.
            // Values that fail their bounds never get here.
            if (((value as ItemCount)?.Item ?? value as Ref) is { } mention)
                _mentions.Add((mention, place));
            return value;
        }
        catch (FormatException error)
        {
            Note(place, error.Message);
            return null;
        }
    }

    Array? ReadList(PropertyInfo property, Type element, JsonElement json, Place place)
    {
        if (json.ValueKind != JsonValueKind.Array)
        {
            Note(place, "must be a list");
            return null;
        }
        // An array can be assigned to a property of type IReadOnlyList. An item that can't be read
        // leaves the default value in its place, so the later indexes still match the file.
        var list = Array.CreateInstance(element, json.GetArrayLength());
        var index = 0;
        foreach (var item in json.EnumerateArray())
        {
            // A null is left as a gap if the property's type allows it. Otherwise it goes to
            // ReadValue, which reports it like any other wrong value.
            if (item.ValueKind != JsonValueKind.Null || !MayHaveGaps(property))
                list.SetValue(ReadValue(property, element, item, place.At(index)), index);
            // Positions begin at 1, while the index in a fault's location begins at 0.
            if (list.GetValue(index) is Entry row)
                row.Position = index + 1;
            index++;
        }
        // Gaps and unreadable items count as entries here. A list of the wrong length is noted but
        // still returned.
        if (property.GetCustomAttribute<LengthAttribute>() is { } length && (index < length.MinimumLength || index > length.MaximumLength))
            Note(place, length.MinimumLength == length.MaximumLength
                ? $"must have {length.MinimumLength} entries, not {index}"
                : $"must have {length.MinimumLength} to {length.MaximumLength} entries, not {index}");
        return list;
    }

    /// <summary>
    /// The question mark on a reference type isn't part of the runtime type, so it has to be read
    /// from the property's nullability information, as for IReadOnlyList&lt;string?&gt;.
    /// </summary>
    bool MayHaveGaps(PropertyInfo property) =>
        _nullability.Create(property).GenericTypeArguments is [{ ReadState: NullabilityState.Nullable }];

    /// <summary>
    /// Keys are taken as text without a check. An item that can't be read is left out instead of
    /// getting a default value.
    /// </summary>
    object? ReadDictionary(PropertyInfo property, Type element, JsonElement json, Place place)
    {
        if (json.ValueKind != JsonValueKind.Object)
        {
            Note(place, "must be an object");
            return null;
        }
        var dictionary = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(typeof(string), element))!;
        foreach (var member in json.EnumerateObject())
            if (ReadValue(property, element, member.Value, place.Below(member.Name)) is { } value)
                dictionary[member.Name] = value;
        return dictionary;
    }

    /// <summary>
    /// Types that aren't written as text come first, because everything after the check for text
    /// can rely on having one. Wrong input throws a FormatException, and the result is never null.
    /// </summary>
    static object ReadScalar(Type type, JsonElement json, bool isRequired)
    {
        if (type == typeof(bool))
            return json.ValueKind is JsonValueKind.True or JsonValueKind.False
                ? json.GetBoolean()
                : throw new FormatException("must be true or false");
        // The kind is checked first because TryGetInt32 throws for anything but a number. It
        // returns false for 2.5 and for numbers beyond the range of an int.
        if (type == typeof(int))
            return json.ValueKind == JsonValueKind.Number && json.TryGetInt32(out var whole)
                ? whole
                : throw new FormatException("must be a whole number");
        // A number such as 1e999 can be parsed as infinity, which the last condition rejects.
        if (type == typeof(double))
            return json.ValueKind == JsonValueKind.Number && json.TryGetDouble(out var number) && double.IsFinite(number)
                ? number
                : throw new FormatException("must be a number");
        if (type == typeof(Curve))
            return ReadCurve(json);
        // A plain number is passed on as it is written in the file, so 5 and "5" go through the
        // same parser.
        if (type == typeof(Between) && json.ValueKind == JsonValueKind.Number)
            return Between.Parse(json.GetRawText());
        if (json.ValueKind != JsonValueKind.String || json.GetString() is not { } text)
            throw new FormatException("must be a text");
        if (type == typeof(string))
            return text;
        if (type == typeof(Between))
            return Between.Parse(text);
        if (type == typeof(ItemCount))
            return ItemCount.Parse(text);
        // The new reference knows only its text. Its entry is set by Link.
        if (type.IsAssignableTo(typeof(Ref)))
            return Activator.CreateInstance(type, text)!;
        if (type.IsEnum)
            return ReadEnum(type, text, isRequired);
        if (type == typeof(TimeSpan))
            return ReadTime(text);
        if (type == typeof(DateOnly))
            return DateOnly.TryParseExact(text, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day)
                ? day
                : throw new FormatException("must be a day such as \"2027-05-31\"");
        if (type == typeof(DateTimeOffset))
            return DateTimeOffset.TryParseExact(text, Times, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var time)
                ? time
                : throw new FormatException("must be a time such as \"2027-05-31 18:00\" (UTC)");
        if (type == typeof(Uri))
            return Uri.TryCreate(text, UriKind.Absolute, out var link) && link.Scheme == Uri.UriSchemeHttps
                ? link
                : throw new FormatException("must be an https link");
        // Reached only if a catalogue class has a property of a type that isn't handled above.
        // That is an error in the program and not in a file, so it isn't turned into a fault.
        throw new NotSupportedException($"No catalogue value can be a {type}");
    }

    /// <summary>
    /// Returns the enum member whose name, in lower case with dashes, is this text. Where a value is required, "none" isn't accepted.
    /// </summary>
    static object ReadEnum(Type type, string text, bool isRequired)
    {
        // The names go through the same conversion as file names, so FAST_FOLLOW is written
        // "fast-follow". Removing "none" also keeps it out of the list in the message.
        var members = Enum.GetNames(type).ToDictionary(Dashed);
        if (isRequired)
            members.Remove("none");
        return members.TryGetValue(text, out var name)
            ? Enum.Parse(type, name)
            : throw new FormatException($"must be one of {string.Join(", ", members.Keys)}");
    }

    /// <summary>
    /// A single number becomes a curve with one point. Decimals keep a value such as 0.1 exactly as
    /// written. An empty list is rejected.
    /// </summary>
    static Curve ReadCurve(JsonElement json)
    {
        JsonElement[] points = json.ValueKind == JsonValueKind.Array ? [.. json.EnumerateArray()] : [json];
        return points.Length > 0 && points.All(point => point.ValueKind == JsonValueKind.Number && point.TryGetDecimal(out _))
            ? new([.. points.Select(point => point.GetDecimal())])
            : throw new FormatException("must be a number or a list of numbers");
    }

    static TimeSpan ReadTime(string text)
    {
        // The pattern allows one number with one unit, so "1.5h" gives 90 minutes, while "1h30m"
        // and "-5m" are rejected.
        if (Duration().Match(text) is not { Success: true } match)
            throw new FormatException("must be a duration such as \"90s\", \"15m\", \"3h\", \"7d\" or \"1y\"");
        var number = double.Parse(match.Groups[1].ValueSpan, CultureInfo.InvariantCulture);
        // The pattern lets no letters through but these and "d", so the last case means days.
        return match.Groups[2].Value switch
        {
            "s" => TimeSpan.FromSeconds(number),
            "m" => TimeSpan.FromMinutes(number),
            "h" => TimeSpan.FromHours(number),
            "y" => number * Seasons.Year,
            _ => TimeSpan.FromDays(number),
        };
    }

    /// <summary>Checks that the numbers are in their property's range. Without a range, they must not be negative.</summary>
    static void CheckBounds(PropertyInfo property, object value)
    {
        IEnumerable<double> numbers = value switch
        {
            int number => [number],
            double number => [number],
            Curve curve => curve.Points.Select(point => (double)point),
            _ => [],
        };
        // Both bounds are included. An explicit range replaces the rule against negative numbers,
        // so it can also allow them. For a curve, every point is checked.
        var range = property.GetCustomAttribute<RangeAttribute>();
        foreach (var number in numbers)
            if (range is null && number < 0)
                throw new FormatException("must not be negative");
            else if (range is not null && (number < Bound(range.Minimum) || number > Bound(range.Maximum)))
                throw new FormatException(FormattableString.Invariant($"must be between {range.Minimum} and {range.Maximum}"));

        static double Bound(object bound) => Convert.ToDouble(bound, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Links all references to their entries. An entry that refers to a broken entry can't be checked either, so it is marked as unsure.
    /// </summary>
    void Link(GameCatalogue catalogue)
    {
        // Built-in entries can be referred to like those from files, but they have no location.
        var entries = new List<Entry>(GameCatalogue.BuiltIn);
        foreach (var property in GameCatalogue.Files)
        {
            var content = property.GetValue(catalogue);
            var group = property.GetCustomAttributes<GroupAttribute>().FirstOrDefault()?.Code ?? "";
            // A single record is wrapped so that the loop handles it like a table. If its file was
            // lost, the null matches neither of the patterns below.
            foreach (var entry in content as IEnumerable ?? new[] { content })
            {
                if (entry is Coded coded)
                    coded.GroupCode = group;
                if (entry is Entry known)
                    entries.Add(known);
            }
        }

        // A lookup allows the same name in several files, and the type of the reference then
        // decides which entry is meant. An unknown name gives an empty sequence.
        var byId = entries.ToLookup(entry => entry.Id);
        // A target that isn't found is only a fault if no lost file could have contained it.
        // Otherwise the entry is just marked as broken, because the lost file was already reported
        // and the reference stays without a link.
        foreach (var (mention, place) in _mentions)
            if (byId[mention.Id].FirstOrDefault(entry => mention.Target.IsInstanceOfType(entry)) is { } entry)
                mention.Linked = entry;
            else if (_lost.Values.Any(mention.Target.IsAssignableFrom))
                _broken.Add((place.File, place.Entry));
            else
                Note(place, $"there is no {Dashed(mention.Target.Name).Replace('-', ' ')} \"{mention.Id}\"");

        // Needs a loop of its own, because the first one can still mark entries as broken after
        // others that refer to them were handled. Built-in entries have no location and would look
        // unread, so they are excluded.
        foreach (var (mention, place) in _mentions)
            if (mention.Linked is { } entry && _places.ContainsKey(entry) && !IsRead(entry))
                _unsure.Add((place.File, place.Entry));
    }

    /// <summary>
    /// Gives a property's key in the files: "SureCards" becomes "sureCards". The name must not be
    /// empty.
    /// </summary>
    public static string Cased(string name) => char.ToLowerInvariant(name[0]) + name[1..];

    /// <summary>
    /// Handles both ways of writing names: "StoreItems" becomes "store-items", and "FAST_FOLLOW"
    /// becomes "fast-follow".
    /// </summary>
    static string Dashed(string name) => WordStart().Replace(name, "-$0").Replace('_', '-').ToLowerInvariant();

    /// <summary>
    /// A capital begins a word only after a small letter or a digit, so a name in capitals isn't
    /// split into single letters.
    /// </summary>
    [GeneratedRegex("(?<=[a-z0-9])[A-Z]")]
    private static partial Regex WordStart();

    /// <summary>
    /// At most six digits before the point and three after it, then exactly one unit, with no
    /// spaces.
    /// </summary>
    [GeneratedRegex(@"^(\d{1,6}(?:\.\d{1,3})?)([smhdy])$")]
    private static partial Regex Duration();
}
