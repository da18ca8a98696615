namespace Duskline.Game.Tests;

public class HouseTests
{
    [Fact]
    public void Street_that_is_asked_for_again_while_it_is_built_gets_the_same_houses()
    {
        using var game = new TestHost();
        var street = Street(shadows: true);
        Task.WaitAll(Enumerable.Range(0, 6).Select(_ => BuiltPiece.BuildAhead(street)));
        Assert.Equal(Corners(Street(shadows: false)), Corners(street)); // others by number, alike to look at

        static SceneObject Street(bool shadows)
        {
            var street = World.New("Street");
            street.SetActive(false);
            for (int seed = 9000; seed < 9080; seed++)
            {
                var house = World.New("House", street).Add<House>();
                (house.Seed, house.CastsShadow) = (seed, shadows);
            }
            return street;
        }

        static IEnumerable<int> Corners(SceneObject street)
        {
            street.SetActive(true);
            return street.Children.Select(house => house.Get<MeshView>()!.Mesh!).Select(mesh => (mesh.Far ?? mesh).Vertices.Length).ToArray();
        }
    }
}
