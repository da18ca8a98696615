/*
 * Measures cloning a soldier and destroying the copy. Prepare builds a tree of 40 objects and
 * hangs 60 parts on it, each with a reference, a list and a listener for the clone to deal with.
 */
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class CopiedSoldier : Figure
{
    SceneObject soldier = null!;

    public override string Name => "Copy 40 objects with 60 components";
    public override double GoalMicroseconds => 150;

    public override void Prepare()
    {
        soldier = World.New("Soldier");
        var at = soldier;
        // Every eighth bone starts a new chain at the root, which thus has five children: bones 1,
        // 8, 16, 24 and 32. Each of them gets 12 parts.
        for (int i = 1; i < 40; i++)
            at = World.New($"Bone {i}", i % 8 == 0 ? soldier : at);
        for (int i = 0; i < 60; i++)
        {
            var part = soldier.Children[i % soldier.Children.Count].Add<Part>();
            // The last bone, so the reference stays inside the tree being cloned.
            part.Muzzle = at;
            part.Hit.Add(() => { });
        }
    }

    public override void Run()
    {
        World.Destroy(World.Clone(soldier));
        // The rest of its life is not the copy's cost, but must not pile up either.
        if (World.Current.Roots.Count > 500)
            Frame();
    }

    sealed class Part : Component
    {
        public string Label = "";
        public float Strength = 1;
        public SceneObject? Muzzle;
        public List<int> Rounds = [1, 2, 3];
        public SceneEvent Hit = new();

        protected internal override void Awake() => Strength++;
    }
}
