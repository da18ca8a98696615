namespace Duskline.Framework;

/// <summary>For lists of objects that content fills: entries may be left out or gone.</summary>
static class SceneObjects
{
    public static void SetActive(this List<SceneObject> parts, bool on)
    {
        foreach (var part in parts)
            if (part.Alive())
                part.SetActive(on);
    }
}
