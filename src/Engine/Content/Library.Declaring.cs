namespace Duskline.Engine;

/// <summary>What files hold, judged by their first line.</summary>
sealed partial class Library
{
    static readonly string[] firstWords = ["template", "scene", "asset", "assets", "words", "icons"];

    void Declare(ContentFile file)
    {
        if (file.Text is { } text)
            Declare(file.Key, text);
        else if (FileAssets.KindOf(file.Ending) is { } kind)
            Add(
                new(
                    file.Key,
                    kind,
                    () => FileAssets.Load(file),
                    null,
                    new Node(file.Path, 1, 1, NodeKind.Empty)
                )
            );
    }

    void Declare(string key, Node text)
    {
        if (text.Entries.Length == 0)
        {
            Mistakes.Add(text, $"the first line says what a file is: {string.Join(", ", firstWords)}");
            return;
        }
        var (word, what) = text.Entries[0];
        var rest = text.Entries[1..];
        switch (word.Text)
        {
            case "template":
                Add(Tree(key, text, what, rest, by => new Template { Builder = by }, typeof(Template)));
                break;
            case "scene":
                Add(Tree(key, text, what, rest, by => new Scene { Builder = by }, typeof(Scene)));
                break;
            case "asset":
                if (ClassNamed(what, what.Text, typeof(Asset)) is { } kind)
                    Add(new(key, kind, () => (Asset)Types.Make(kind), rest, text));
                break;
            case "assets":
                if (ClassNamed(what, what.Text, typeof(Asset)) is { } each)
                    foreach (var (name, fields) in rest)
                        Add(
                            new(
                                $"{key}/{name.Text}",
                                each,
                                () => (Asset)Types.Make(each),
                                FieldsOf(fields),
                                name
                            )
                        );
                break;
            case "words":
                DeclareWords(what.Text, rest);
                break;
            case "icons":
                DeclareIcons(key, what, rest);
                break;
            default:
                Mistakes.Add(
                    word,
                    $"a file cannot start with '{word.Text}'{Mistakes.Nearest(word.Text, firstWords)}"
                        + $" (the first line says what it is: {string.Join(", ", firstWords)})"
                );
                break;
        }
    }

    Shelf Tree(
        string key,
        Node file,
        Node name,
        Entry[] rest,
        Func<TreeBuilder, ObjectTree> make,
        Type kind
    )
    {
        var builder = new TreeBuilder(this, binder, key, name.Text, rest, isScene: kind == typeof(Scene));
        return new(key, kind, () => make(builder), null, file);
    }

    Entry[] FieldsOf(Node body)
    {
        if (body.Kind is NodeKind.Text or NodeKind.List)
            Mistakes.Add(body, "expected 'field: value' lines");
        return body.Entries;
    }

    void DeclareWords(string language, Entry[] terms)
    {
        if (!Languages.TryGetValue(language, out var known))
            Languages[language] = known = [];
        foreach (var (term, text) in terms)
            if (text.Kind is NodeKind.List or NodeKind.Map)
                Mistakes.Add(text, "expected a text (in quotes if it starts with a bracket)");
            else if (!known.TryAdd(term.Text, text))
                Mistakes.Add(term, $"'{term.Text}' stands in another file of this language too");
    }

    void DeclareIcons(string key, Node grid, Entry[] icons)
    {
        if (binder.Read(grid, typeof(Vector2), null, null) is not Vector2 size)
            return;
        foreach (var (name, drawing) in icons)
            Add(
                new(
                    $"{key}/{name.Text}",
                    typeof(Sprite),
                    () => Sprite.Draw(size, LayersOf(drawing)),
                    null,
                    name
                )
            );
    }

    /// <summary>One drawing, or the parts of an item picture by name, back to front.</summary>
    static (string, string)[] LayersOf(Node drawing) =>
        drawing.Kind == NodeKind.Map
            ? [.. drawing.Entries.Select(layer => (layer.Name, layer.Value.Text))]
            : [("", drawing.Text)];

    void Add(Shelf shelf)
    {
        // Half of the players have a file system that ignores case.
        if (keysInAnyCase.TryGetValue(shelf.Key, out var other))
        {
            Mistakes.Add(
                shelf.At!,
                $"'{shelf.Key}' names two assets; the other is in {other.At!.File}({other.At.Line})"
            );
            return;
        }
        keysInAnyCase.Add(shelf.Key, shelf);
        shelves.Add(shelf.Key, shelf);
        if (!byName.TryGetValue(shelf.Name, out var same))
            byName[shelf.Name] = same = [];
        same.Add(shelf);
    }

    readonly Dictionary<string, Shelf> keysInAnyCase = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>A class by its name; not finding exactly one is a mistake.</summary>
    public Type? ClassNamed(Node at, string name, Type kind)
    {
        var found = Types.Named(name, kind);
        if (found.Count == 1)
            return found[0];
        if (
            found.Count == 0
            && name.Contains('.')
            && Types.Find(name) is { } full
            && kind.IsAssignableFrom(full)
        )
            return full;
        var what =
            kind == typeof(Component) ? "component"
            : kind == typeof(Asset) ? "asset"
            : kind.Name;
        Mistakes.Add(
            at,
            found.Count == 0
                ? $"no {what} class '{name}'{Mistakes.Nearest(name, Types.NamesOf(kind))}"
                : $"'{name}' could be {string.Join(" or ", found.Select(type => type.FullName))}"
        );
        return null;
    }
}
