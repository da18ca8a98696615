namespace Duskline.Framework;

/// <summary>Says which objects a trigger or a ray should pay no attention to.</summary>
public class KVR_Policy : Component
{
    public enum OperationTypes
    {
        /// <summary>Matching objects are ignored.</summary>
        Ignore = 0,

        /// <summary>All others are ignored.</summary>
        Include = 1,
    }

    [Flags]
    public enum CheckTypes
    {
        Tag = 1,
        Script = 2,
        Layer = 4,
    }

    public OperationTypes operation;
    public CheckTypes checkType = CheckTypes.Tag;

    /// <summary>Tags, names of component classes or names of layers.</summary>
    public List<string> identifiers = [""];

    /// <summary>This object's collider passes through these, also after the policy is switched off.</summary>
    public Collider[] IgnoreThisObject = [];

    readonly List<Component> components = []; // asked at every physics step

    protected override void OnEnable()
    {
        if (Get<Collider>() is not { } own)
            return;
        foreach (var other in IgnoreThisObject)
            if (other.Alive())
                Physics.IgnoreCollision(own, other);
    }

    /// <summary>True when the object is to be ignored. Without a policy nothing is.</summary>
    public static bool Check(SceneObject obj, KVR_Policy? policy) => policy.Alive() && policy.Find(obj);

    public virtual bool Find(SceneObject obj) => TypeCheck(obj, operation == OperationTypes.Ignore);

    // Each of these answers with what it is given when the object matches, else with the opposite.

    public virtual bool ScriptCheck(SceneObject obj, bool returnState) => HasScript(obj) == returnState;

    public virtual bool TagCheck(SceneObject obj, bool returnState) =>
        (obj.Tag != "" && identifiers.Contains(obj.Tag)) == returnState;

    public virtual bool LayerCheck(SceneObject obj, bool returnState) =>
        identifiers.Contains(Layers.Names[obj.Layer]) == returnState;

    /// <summary>By any of the chosen kinds.</summary>
    public virtual bool TypeCheck(SceneObject obj, bool returnState) =>
        (
            checkType.HasFlag(CheckTypes.Tag) && TagCheck(obj, true)
            || checkType.HasFlag(CheckTypes.Script) && ScriptCheck(obj, true)
            || checkType.HasFlag(CheckTypes.Layer) && LayerCheck(obj, true)
        ) == returnState;

    bool HasScript(SceneObject obj)
    {
        components.Clear();
        obj.GetAll(components);
        foreach (var component in components)
            if (identifiers.Contains(component.GetType().Name))
                return true;
        return false;
    }
}
