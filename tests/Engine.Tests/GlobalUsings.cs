global using System.Numerics;

// One game runs in a process at a time: its singletons are static.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
