namespace Duskline.Engine;

/// <summary>A tree of sleeping objects, written in one file.</summary>
public abstract class ObjectTree : Asset
{
    SceneObject? root;

    internal ObjectTree() { }

    internal TreeBuilder? Builder { get; init; }

    /// <summary>Something that it copies is missing. Known once it is built.</summary>
    internal bool LacksParts => Builder!.LacksParts;

    /// <summary>Built on first use. Never wakes: copy it.</summary>
    public SceneObject Root
    {
        get
        {
            if (root is { } built)
                return built;
            return root = Builder!.Build();
        }
    }
}

/// <summary>An object to make copies of: <c>World.Clone(template)</c>.</summary>
public sealed class Template : ObjectTree
{
    public SceneObject Instantiate(SceneObject? parent = null) => World.Clone(Root, parent);

    public static implicit operator SceneObject(Template template) => template.Root;
}

/// <summary>The objects that a scene begins with, below a holder that stays behind.</summary>
public sealed class Scene : ObjectTree;
