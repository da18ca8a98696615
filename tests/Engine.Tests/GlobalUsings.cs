global using System.Numerics;
global using Duskline.Engine;

// One game runs in a process at a time: its singletons are static.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
