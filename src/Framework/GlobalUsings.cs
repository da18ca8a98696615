global using System.Numerics;
global using Duskline.Engine;
global using Duskline.Framework;
global using quillmoor.bridge;
global using quillmoor.bridge.runtime;
global using quillmoor.chestsytem.runtime;
global using quillmoor.remotemanager.runtime;
global using quillmoor.uimanager.runtime;
