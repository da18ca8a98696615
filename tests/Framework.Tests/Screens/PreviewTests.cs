using quillmoor.gametools.runtime;

namespace Duskline.Tests.Screens;

public class PreviewTests
{
    [Fact]
    public void Each_preview_has_a_place_of_its_own_and_leaves_nothing_behind()
    {
        using var game = new TestHost();
        var previews = World.New("Previews").Add<KVR_ObjectPreviewManager>();
        previews.globalPreviews.Add(
            new() { Name = "Crate", Prefab = new("props/ammo_crate"), PreviewLayer = Layers.Of(9, 12) }
        );
        var made = Enumerable.Range(0, 3).Select(_ => previews.CreatePreview("Crate")!).ToList();
        Assert.Equal([0, 100, 200], made.Select(one => one.Container!.LocalPosition.X));
        int loaded = 0;
        made[0].OnModelLoaded += one =>
            loaded += one.IsReady && one.SpawnedObject!.Layer == 9 ? 1 : 0;
        previews.ReleasePreview(made[1]); // closed before its model has come
        game.Run(0.5f);
        Assert.Equal((1, false), (loaded, made[1].IsReady));

        previews.ReleasePreview(made[0]);
        previews.ReleasePreview(made[2]);
        var next = previews.CreatePreview("Crate")!;
        Assert.Equal(300, next.Container!.LocalPosition.X);
        previews.CleanupRuntimePreviews();
        game.Frames(2);
        Assert.Empty(previews.Object.Children);
        Assert.Equal(0, previews.CreatePreview("Crate")!.Container!.LocalPosition.X);

        game.Log.Expect("Preview settings with name 'crate' not found.");
        Assert.Null(previews.CreatePreview("crate"));
    }
}
