using System.Numerics;

namespace Duskline.Game.Tests;

/// <summary>What he holds looks as on its card.</summary>
public class CardPictureTests
{
    [Fact]
    public void Things_and_chests_have_the_colours_of_their_models_on_their_cards()
    {
        using var game = new TestHost();
        var faults = new List<string>();
        foreach (var item in Assets.All<SpawnableItem>("ItemDataBase"))
            faults.AddRange(Differences(item.Name, item.CardPicture!, MeshesOf(item.prefab.Key)));
        foreach (var chest in Assets.All<Sprite>("ui/chest_pictures"))
            faults.AddRange(
                Differences(
                    chest.Name,
                    chest,
                    Assets.Load<Model>($"models/chest_{chest.Name}")!.Meshes.Select(part => part.Mesh)
                )
            );
        Assert.True(
            faults.Count == 0,
            string.Join('\n', [.. faults, "Draw them after their models again: python3 art/item_pictures.py"])
        );
    }

    [Fact]
    public void Guns_have_the_pictures_of_their_own_models()
    {
        using var game = new TestHost();
        foreach (var gun in Assets.All<GunItem>("ItemDataBase"))
        {
            var shown = Assets.All<Model>("models").FirstOrDefault(model => model.Name == $"own_{gun.Icon!.Name}");
            Assert.True(
                shown?.Meshes.Any(part => MeshesOf(gun.prefab.Key).Contains(part.Mesh)),
                $"{gun.Name}: its Icon is {gun.Icon!.Key}, and {gun.prefab.Key} has another model. For models/own_name.glb "
                    + "it is ui/item_pictures/name, which python3 art/item_pictures.py draws."
            );
        }
    }

    static IEnumerable<Mesh> MeshesOf(string template)
    {
        var views = new List<MeshView>();
        World.Clone(Assets.Load<Template>(template)!).GetAllInChildren(views);
        return views.Select(view => view.Mesh!);
    }

    static IEnumerable<string> Differences(string name, Sprite picture, IEnumerable<Mesh> meshes)
    {
        var model = meshes.SelectMany(mesh => mesh.Vertices).Select(corner => Split(corner.Colour)).Distinct().ToArray();
        var drawn = picture.Layers.Select(layer => layer.Own).OfType<Color>().ToArray();
        if (drawn.Length == 0)
            yield return $"{name}: its picture isn't drawn after its model";
        foreach (var color in drawn)
            if (color != Ink && !model.Any(corner => IsShadeOf(corner, new(color.R, color.G, color.B))))
                yield return $"{name}: its picture is {color.ToHex()} somewhere, and its model nowhere";
    }

    static readonly Color Ink = Color.FromHex("11131D")!.Value;

    static Vector3 Split(uint colour) => new Vector3(colour & 255, colour >> 8 & 255, colour >> 16 & 255) / 255;

    /// <summary>Models are darker in their corners.</summary>
    static bool IsShadeOf(Vector3 corner, Vector3 color) =>
        corner.Length() / color.Length() is > 0.6f and < 1.05f
        && Vector3.Distance(Vector3.Normalize(corner), Vector3.Normalize(color)) < 0.04f;
}
