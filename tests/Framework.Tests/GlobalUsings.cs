global using System.Numerics;
global using Duskline.Engine;
global using quillmoor.bridge;
global using quillmoor.bridge.runtime;
global using quillmoor.loginmanager.runtime;
global using quillmoor.remotemanager.runtime;
global using quillmoor.support.runtime;
global using quillmoor.uimanager.runtime;

// One game runs in a process at a time: its singletons are static.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
