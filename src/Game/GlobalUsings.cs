global using System.Numerics;
global using Duskline.Engine;
global using Duskline.Framework;
global using quillmoor.uimanager.runtime;
