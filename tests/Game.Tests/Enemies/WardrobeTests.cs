using System.Numerics;

namespace Duskline.Game.Tests.Enemies;

public class WardrobeTests
{
    [Fact]
    public void Every_outfit_is_a_whole_soldier()
    {
        using var game = new TestHost();
        var soldier = World.Clone(Assets.Load<Template>("people/soldier")!);
        var wardrobe = soldier.GetInChildren<EnemyCostumizer>()!;
        var shown = new List<MeshView>();
        foreach (var outfit in Enum.GetValues<EnemyCostumizer.ReadyEnemyCharacter>())
        {
            wardrobe.readyEnemyCharacter = outfit;
            wardrobe.ChangeCharacter();
            shown.Clear();
            soldier.GetAllInChildren(shown);
            Assert.Single(shown, view => view is SkinView);
            Assert.Single(shown, view => view.Object.Parent!.Name == "Hats");
        }
    }

    [Fact]
    public void Accessory_that_is_shown_beats_the_stored_number()
    {
        using var game = new TestHost();
        var owner = World.New("Owner");
        owner.SetActive(false);
        var changer = owner.Add<AccessorizeChanger>();
        AccessoryCategory hats = new() { categoryName = "Hats", selectedIndex = 1 };
        foreach (string name in (string[])["Cap", "Helmet", "Hood", "Crown"])
            hats.objects.Add(new() { objectName = name, target = World.New(name, owner) });
        hats.objects.Insert(0, null);
        changer.categories.Add(hats);
        string Shown() =>
            string.Join(' ', owner.Children.Where(child => child.ActiveSelf).Select(child => child.Name));
        foreach (var hat in owner.Children)
            hat.SetActive(hat.Name == "Crown");

        owner.SetActive(true);
        Assert.Equal("Crown", Shown());
        changer.SelectByCategoryAndObjectName("hats", "Helmet");
        Assert.Equal("Helmet", Shown());
        changer.SelectByCategoryAndObjectName("hats", "helmet");
        changer.SelectByCategoryAndIndex("HATS", 0);
        Assert.Equal("Cap", Shown());
        Assert.Equal(
            "AccessorizeChanger: Object 'helmet' not found in category 'hats'.",
            Assert.Single(game.Log.Lines, line => line.Level == LogLevel.Warning).Text
        );
    }

    [Fact]
    public void Pose_fits_another_body_with_some_of_the_same_bones()
    {
        using var game = new TestHost();
        EnemyPoser Body(params string[] bones)
        {
            var poser = World.New("Body").Add<EnemyPoser>();
            foreach (string bone in bones)
                poser.enemyBones.Add(World.New(bone, poser.Object));
            return poser;
        }
        var (first, second) = (Body("A", "B", "C"), Body("A", "C"));
        foreach (int x in (int[])[1, 7])
        {
            first.enemyBones[2]!.LocalPosition = new(x, 0, 0);
            first.RecordPose("Crouch");
        }
        first.RecordPose("Stand");
        Assert.Equal(["Crouch", "Stand"], first.poses.Select(pose => pose.poseName));
        second.poses = first.poses;
        Assert.True(second.ApplyPose("Crouch"));
        Assert.Equal(new Vector3(7, 0, 0), second.enemyBones[1]!.LocalPosition);
        Assert.False(second.ApplyPose("crouch"));
    }
}
