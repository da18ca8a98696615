using Duskline.Desktop;
using Duskline.Framework;

if (args is ["import", .. var import])
    return ImportCommand.Run(import);

if (args is ["--help" or "-h", ..])
{
    Console.WriteLine(Options.Help);
    return 0;
}
Options options;
try
{
    options = Options.Read(args);
    if (Display.Missing() is { } why)
        throw new FormatException(why);
}
catch (FormatException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 1;
}

if (options.Data is not null)
    Files.Use(new DiskStore(options.Data));
using var log = LogFile.Begin(Files.Folder);
var note = new CrashNote();
Log.Add(note);
try
{
    DriverMemory.Keep();
    Assets.ReadAhead();
    using var window = new GameWindow(options);
    using var game = new GameLoop(window, options);
    game.Start();
    game.Run();
    return 0;
}
catch (ContentException mistakes)
{
    Console.Error.WriteLine(mistakes.Message);
    return 1;
}
catch (NoPictureException reason)
{
    Console.Error.WriteLine(reason.Message);
    return 1;
}
catch (Exception crash)
{
    Console.Error.WriteLine($"{App.ProductName} stopped because of a mistake in the game. What happened is written in");
    Console.Error.WriteLine(note.Leave(crash));
    return 1;
}
