using System.Collections;

namespace Duskline.Engine;

/// <summary>What '-' took away must not be pointed to by what is left.</summary>
sealed partial class TreeBuilder
{
    void Remove(Node at, EngineObject target)
    {
        if (target is SceneObject gone)
        {
            gone.parent!.children.Remove(gone);
            gone.SetFate(EngineObject.Fate.Removed);
        }
        else if (target is Component component)
        {
            component.owner.components.Remove(component);
            component.fate = EngineObject.Fate.Removed;
        }
        removed.Add((at, target));
    }

    void CheckLeft(SceneObject at)
    {
        foreach (var component in at.components)
        foreach (var field in Fields.Of(component.GetType()))
            if (!Fields.Plain(field.FieldType))
                Check(field.GetValue(component), $"{component}.{field.Name}");
        foreach (var child in at.children)
            CheckLeft(child);
    }

    void Check(object? value, string holder)
    {
        switch (value)
        {
            case null or string or Asset:
                break;
            case EngineObject target:
                if (target.IsRemoved)
                    Mistakes.Add(WhoRemoved(target), $"cannot be removed: {holder} points to '{target}'");
                break;
            case SceneEventBase happening:
                foreach (var call in happening.authored)
                    Check(call.Target, holder);
                break;
            case IEnumerable list:
                foreach (var item in list)
                    Check(item, holder);
                break;
            default:
                if (!Fields.Plain(value.GetType()))
                    foreach (var field in Fields.Of(value.GetType()))
                        Check(field.GetValue(value), holder);
                break;
        }
    }

    Node WhoRemoved(EngineObject target)
    {
        for (var at = target as SceneObject ?? ((Component)target).Object; at is { } here; at = here.parent)
            if (removed.Find(entry => entry.Target == here || entry.Target == target).At is { } node)
                return node;
        return removed[0].At;
    }
}
