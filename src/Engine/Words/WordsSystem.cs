namespace Duskline.Engine;

/// <summary>The languages of one game and the labels that follow them.</summary>
sealed class WordsSystem : IWorldSystem
{
    readonly List<TextBinding> bindings = [];

    public IReadOnlyList<string> Languages { get; private set; } = ["English"];
    public string Language { get; private set; } = "English";

    public void Attach(World world) { }

    public void Set(string language)
    {
        if (!Languages.Contains(language))
            return;
        Language = language;
        foreach (var binding in bindings)
            binding.Refresh();
    }

    public string? Find(string term) => null;

    public void Add(TextBinding binding) => bindings.Add(binding);

    public void Remove(TextBinding binding) => bindings.Remove(binding);
}
