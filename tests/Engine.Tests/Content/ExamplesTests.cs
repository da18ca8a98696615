/*
 * Loads the example content through ContentFixture and compares what comes out of it with values
 * written here. The first test asks for mistakes alone; the others call Begin() before they use
 * Assets or World, then instantiate a template or begin a scene and look at the objects. The
 * expected names and numbers are those in the example files, so an edit there has to be followed
 * here.
 */
namespace Duskline.Engine.Tests.Content;

public class ExamplesTests
{
    [Fact]
    public void Examples_load_without_a_mistake()
    {
        using var content = ContentFixture.Examples();
        Assert.Equal([], content.Mistakes());
    }

    [Fact]
    public void Screen_finds_its_parts_by_number()
    {
        using var content = ContentFixture.Examples().Begin();
        var hud = Assets.Load<Template>("ui/hud")!.Instantiate();
        var screen = hud.Get<KVR_UIElement>()!;
        Assert.Equal("HUD(Clone)", hud.Name);
        Assert.Equal(KVR_UIElement.Closing.Disable, screen.closeAction);
        Assert.Equal(
            (true, 0.2f, true),
            (screen.OpenAnimation.fade, screen.OpenAnimation.time, screen.OpenAnimation.zoom)
        );
        // The list is filled by position: slots 1 to 3 have no object and stay null instead of
        // closing up. OrNull lets ?. step over them.
        Assert.Equal(
            ["Touch", null, null, null, "Icon"],
            screen.gameObjects.Select(part => part.OrNull()?.Name)
        );
        Assert.Same(hud.FindBelow("Level").OrNull()?.Get<Text>(), screen.texts[0]);
        Assert.Equal(0x11131D, Rgb(Assets.Load<Palette>("palette")!.Colours["Ink"]));
        Assert.Equal(0xF4ECDD, Rgb(hud.FindBelow("Icon").OrNull()!.Get<Image>()!.Color));
    }

    /// <summary>
    /// Packs a colour as 0xRRGGBB and leaves out alpha. Rounding matters because a channel stored
    /// as 17/255 may come back a hair below 17, and a bare cast would make it 16.
    /// </summary>
    static int Rgb(Color colour) =>
        (int)MathF.Round(colour.R * 255) << 16
        | (int)MathF.Round(colour.G * 255) << 8
        | (int)MathF.Round(colour.B * 255);

    [Fact]
    public void Soldier_wears_his_things_on_the_bones_of_his_model()
    {
        using var content = ContentFixture.Examples().Begin();
        var soldier = Assets.Load<Template>("soldier")!.Instantiate();
        var controller = soldier.Get<AutoAssigner>()!.enemyController!;
        // Agent reads the private field _agent, so this also shows that content reaches private
        // fields marked [Authored].
        Assert.Same(soldier.Child("Body").OrNull()?.Get<PathFollower>(), controller.Agent);
        Assert.Equal(
            ["pelvis", "head", "thigh.L", "thigh.R"],
            controller.Ragdoll.Select(part => part.Object.Name)
        );
        Assert.Equal(Layers.Of(6, 7), controller.Mask);
        // Same, not Equal: loading a key again gives the one shared asset.
        Assert.Same(Assets.Load<KVR_AudioPlay>("sounds/people/soldier_death"), controller.DeadSound);

        var rifle = soldier.Get<AutoAssigner>()!.Rifle!;
        Assert.Equal("hand.R", rifle.Parent.OrNull()?.Name);
        Assert.Equal((30, 1.2f), (rifle.Get<Gun>()!.magazineSize, rifle.Get<Gun>()!.fireRate));
        Assert.Same(rifle.FindBelow("Muzzle"), rifle.Get<Gun>()!.muzzle);

        // Authored calls work on the copy, not on the template.
        var lamp = soldier.FindBelow("Lamp").OrNull()!;
        soldier.FindBelow("Body").OrNull()!.Get<KVR_Health>()!.AfterInitialized.Raise();
        Assert.True(lamp.Active);
        controller.EnemyDeadEvent.Raise(5);
        Assert.False(lamp.Active);
    }

    [Fact]
    public void Variant_changes_only_what_it_writes()
    {
        using var content = ContentFixture.Examples().Begin();
        var corner = Assets.Load<Template>("corner")!.Instantiate();
        var left = Assets.Load<Template>("levels/street/corner_left")!.Instantiate();
        var stop = left.Get<PlayerTrigger>()!;
        Assert.Equal((true, true, 1), (stop.Left, stop.Cover, stop.CameraXPosition));
        // corner has two spawn entries and its variant one, so a list written in a variant
        // replaces the inherited list and is not appended to it.
        Assert.Equal("people/soldier", Assert.Single(stop._enemySpawnerDatas).prefabName);
        Assert.Equal((40, 30), (stop.RifleCamera!.Fov, stop.RifleCamera.Priority));
        Assert.Equal(
            ["MovePoint", "Views", "Van", "Cover A", "Barrel"],
            left.Children.Select(child => child.Name)
        );
        // Read after the variant was built: had its 40 or its shorter list leaked into the base,
        // corner would no longer show 45 and two entries.
        Assert.Equal(45, corner.Get<PlayerTrigger>()!.RifleCamera!.Fov);
        Assert.Equal(2, corner.Get<PlayerTrigger>()!._enemySpawnerDatas.Count);
    }

    [Fact]
    public void Scene_puts_its_objects_at_the_root()
    {
        using var content = ContentFixture.Examples().Begin();
        World.Begin("Main");
        Assert.Equal(["Segments", "Sun"], World.Current.Roots.Select(root => root.Name));
        var segments = World.Find<EnvironmentManager>()!;
        Assert.Equal("Start", segments.startPoint!.Name);
        // Compares the key held by the reference; the level's template is not needed for that.
        Assert.Equal("levels/street/street_1", segments.levelList[0].EnvironmentPrefabRef.Key);
        Assert.Equal(50, World.Find<Light>()!.Object.Euler.X, 0.01f);
    }
}
