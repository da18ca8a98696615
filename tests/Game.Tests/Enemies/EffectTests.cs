namespace Duskline.Game.Tests.Enemies;

public class EffectTests
{
    public static TheoryData<string> Effects() =>
        ["soldier_blood", "soldier_headshot", "FX_explosion_air_02_c Variant Variant", "FX_muzzle_fire_01 Variant", "aim_glint"];

    [Theory, MemberData(nameof(Effects))]
    public void Effect_goes_by_itself_and_is_whole_the_next_time(string name)
    {
        using var game = new TestHost();
        var effect = World.Clone(Assets.Load<Template>("effects/" + name)!);
        var parts = new List<Emitter>();
        effect.GetAllInChildren(parts);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            game.Frames(2);
            Assert.All(parts, part => Assert.True(part.IsActiveAndEnabled));
            game.Until(() => !effect.Active, 6);
        }
    }
}
