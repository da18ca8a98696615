namespace Duskline.Engine;

public sealed partial class Content
{
    /// <summary>A file that begins with "icons: [width, height]": every further line is a drawing on that grid.</summary>
    void DeclareIcons(string key, Node file)
    {
        if (Numbers(file.Pairs[0].Value, 2) is not { } grid)
        {
            Error(file.Pairs[0].Value, "'icons' needs the size of the grid: [24, 24]");
            return;
        }
        foreach (var (name, _, drawing) in file.Pairs.Skip(1))
            try
            {
                var layers =
                    drawing.Kind == NodeKind.Map
                        ? drawing.Pairs.Select(layer => (layer.Key, layer.Value.Text)).ToArray()
                        : [("", drawing.Text)];
                Register(key + "/" + name, Sprite.Draw(new(grid[0], grid[1]), layers));
            }
            catch (FormatException mistake)
            {
                Error(drawing, mistake.Message);
            }
    }

    static Vector4? Sides(Node n)
    {
        if (Numbers(n, 4) is { } all)
            return new(all[0], all[1], all[2], all[3]);
        if (Numbers(n, 2) is { } pair)
            return new(pair[0], pair[1], pair[0], pair[1]);
        return float.TryParse(n.Text, System.Globalization.CultureInfo.InvariantCulture, out float one)
            ? new Vector4(one)
            : null;
    }
}
