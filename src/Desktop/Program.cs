using Duskline.Desktop;
using Raylib_cs;

try
{
    var options = Options.Read(args);
    if (Display.Missing() is { } why)
        throw new InvalidOperationException(why);
    using var window = new GameWindow(options);
    _ = new World();
    while (!window.CloseAsked && !App.IsQuitting)
    {
        window.Measure();
        Raylib.BeginDrawing();
        Raylib.ClearBackground(new Raylib_cs.Color(17, 19, 29, 255));
        World.Current.Frame();
        bool last = options.Shot is not null && World.Clock.UnscaledNow >= options.After;
        if (last)
            GameWindow.Save(options.Shot!);
        Raylib.EndDrawing();
        if (last)
            break;
    }
    return 0;
}
catch (FormatException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    Console.Error.WriteLine(Options.Help);
    return 1;
}
catch (InvalidOperationException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 1;
}
