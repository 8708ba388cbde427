using System;
using System.Collections.Generic;
using System.IO;
using System.Text;
using System.Web.Script.Serialization;

/// <summary>
/// Lets the application read and operate windows, pointer, keyboard and controls. Each start runs one action and prints
/// one JSON value. If the action failed, its "error" is the code of a <see cref="Failure"/> or a message of the system.
/// All coordinates are physical pixels. Only "keywatch" keeps running: it prints one value per line until standard
/// input closes.
/// </summary>
static class Program
{
    // The objects of the Start menu work only in a single-threaded apartment (STA).
    [STAThread]
    static int Main(string[] args)
    {
        object answer;
        int code = 0;
        try
        {
            // This must come first. Otherwise, Windows scales all coordinates.
            Native.SetProcessDpiAwarenessContext(Native.PerMonitorAware);
            answer = Run(args.Length > 0 ? args[0] : "", args);
        }
        catch (Exception error)
        {
            Failure failure = error as Failure;
            answer = new Dictionary<string, object>
            {
                { "error", error.Message }, { "of", failure == null ? null : failure.Subject },
            };
            code = 1;
        }
        string text = new JavaScriptSerializer { MaxJsonLength = int.MaxValue }.Serialize(answer);
        byte[] bytes = new UTF8Encoding(false).GetBytes(text);
        using (Stream output = Console.OpenStandardOutput()) output.Write(bytes, 0, bytes.Length);
        return code;
    }

    static object Run(string action, string[] args)
    {
        switch (action)
        {
            case "snapshot": return Desktop.Snapshot();
            case "windows": return Desktop.Windows();
            case "focused": return Desktop.Focused();
            case "scan": return Controls.Scan(Array.IndexOf(args, "--ocr") > 0);
            case "move": Pointer.Move(Number(args, 1), Number(args, 2)); break;
            case "click": Pointer.Click(Number(args, 1), Number(args, 2), Text(args, 3)); break;
            case "scroll": Pointer.Scroll(Number(args, 1), Number(args, 2), Number(args, 3), Number(args, 4)); break;
            case "type": Keyboard.Type(StandardInput()); break;
            case "press": Keyboard.Press(new List<string>(args).GetRange(1, args.Length - 1)); break;
            case "keywatch": KeyWatch.Run(Number(args, 1)); break;
            case "launch": StartMenu.Launch(Text(args, 1)); break;
            case "activate": Desktop.Activate(Text(args, 1)); break;
            case "focus": Desktop.Focus(Number(args, 1)); break;
            default: throw new Failure("call");
        }
        return new Dictionary<string, object> { { "ok", true } };
    }

    static string Text(string[] args, int index)
    {
        if (args.Length <= index) throw new Failure("call");
        return args[index];
    }

    static int Number(string[] args, int index)
    {
        int number;
        if (!int.TryParse(Text(args, index), out number)) throw new Failure("number");
        return number;
    }

    static string StandardInput()
    {
        using (StreamReader reader = new StreamReader(Console.OpenStandardInput(), new UTF8Encoding(false)))
            return reader.ReadToEnd();
    }
}
