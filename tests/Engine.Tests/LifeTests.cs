/*
 * Checks that destroying an object ends Alive() at once, while its name can still be read.
 */
namespace Duskline.Engine.Tests;

public class LifeTests
{
    [Fact]
    public void Destroyed_object_is_no_longer_alive_but_keeps_its_name()
    {
        _ = new World();
        var lamp = World.New("Lamp");
        World.Destroy(lamp);
        Assert.False(lamp.Alive());
        Assert.Equal("Lamp", lamp.Name);
    }
}
