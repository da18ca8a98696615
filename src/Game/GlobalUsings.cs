global using System.Numerics;
global using Duskline.Engine;
