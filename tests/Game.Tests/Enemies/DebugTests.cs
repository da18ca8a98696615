using System.Numerics;
using Duskline.Framework;
namespace Duskline.Game.Tests.Enemies;
public class DebugTests
{
    [Fact] public void Dump()
    {
        using var game = new TestHost();
        game.Load("soldiers/fight");
        var all = new List<EnemyController>();
        var text = new System.Text.StringBuilder();
        for (int i = 0; i < 24; i++)
        {
            game.Run(0.5f);
            World.FindAll(all);
            text.AppendLine($"--- {World.Clock.Now:0.0}");
            foreach (var s in all)
                text.AppendLine($"{s.Object.Parent!.Name} {s.Object.Position:0.0} v={s._agent!.Velocity.Length():0.0} reached={s._goPointAndShot!.ReachedDestination} dest={s._agent.Destination:0.0} pend={s._agent.PathPending} state={s._animator!.State()} hp={s._health!.CurrentHealth} dead={s._isDead} target={s.manualShootTarget.OrNull()?.Parent.OrNull()?.Name} yaw={s.Object.Euler.Y:0} muzzle={s.SpawnBulletPoint!.Forward:0.00} aimw={s.aimController!.Weight:0.0}/{s.aimIk!.Weight:0.0} shoot={s.shootTransform.OrNull()?.Position:0.0} gun={s.CurrentGun.OrNull()?.currentBullets}");
            all.Clear();
        }
        foreach (var l in game.Log.Lines) text.AppendLine(l.ToString());
        game.Log.Expect("");
        File.WriteAllText("/tmp/dump.txt", text.ToString());
    }
}
