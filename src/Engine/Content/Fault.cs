namespace Duskline.Engine;

/// <summary>Something wrong in an asset whose values could all be read.</summary>
/// <param name="Text">What is wrong.</param>
/// <param name="Word">The name or value in the file that it is about: gives the line.</param>
/// <param name="Known">What could stand there instead; the nearest one is offered.</param>
public sealed record Fault(string Text, string Word = "", IEnumerable<string>? Known = null);
