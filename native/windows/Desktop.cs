/*
 * Describes the windows on the screen and brings one of them to the front. `Shown` supplies the
 * visible windows from front to back, and `WithTitle` narrows them down to those a person would
 * switch to. `ProcessOf` and `ProgramOf` lead from a window to its app, and what they find about a
 * program is kept for later calls. Because of the order, a search by process or app finds the
 * frontmost match first.
 */
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Threading;

/// <summary>The windows on the screen, and which of them is in front.</summary>
static class Desktop
{
    /// <summary>
    /// `Name` is meant for people. `File` is the lower-case file name with its extension, or empty
    /// if the path is unknown.
    /// </summary>
    class Program
    {
        public string Name;
        public string File;
    }

    /// <summary>
    /// Keyed by process ID, so that a program file's description is read only once per process.
    /// </summary>
    static readonly Dictionary<uint, Program> Programs = new Dictionary<uint, Program>();

    /// <summary>
    /// Lists the windows from front to back, with the touch keyboard before all others. "front" is
    /// null if no window is in front, and has no bounds or ID of its own.
    /// </summary>
    public static object Snapshot()
    {
        IntPtr front = Native.GetForegroundWindow();
        List<object> windows = new List<object>();
        Native.Rect keys = TouchKeyboard.Place();
        // A rectangle without an area means that there is no keyboard to report. Its record has no
        // "id", "cls" or "title", unlike those of the windows below.
        if (keys.Right > keys.Left && keys.Bottom > keys.Top)
        {
            Dictionary<string, object> keyboard = new Dictionary<string, object>
            {
                { "pid", 0 }, { "name", "Touch Keyboard" }, { "bundle", "touch keyboard" }, { "layer", 0 }, { "alpha", 1 },
            };
            Put(keyboard, keys);
            windows.Add(keyboard);
        }
        foreach (IntPtr window in Shown())
        {
            Dictionary<string, object> record = Describe(window);
            Put(record, PlaceOf(window));
            record["id"] = window.ToInt64();
            // 1: clicks pass through the window. All other windows take clicks, however high they are stacked.
            record["layer"] = LetsClicksThrough(window) ? 1 : 0;
            record["alpha"] = AlphaOf(window);
            windows.Add(record);
        }
        return new Dictionary<string, object>
        {
            { "front", front == IntPtr.Zero ? null : Describe(front) }, { "windows", windows },
        };
    }

    /// <summary>
    /// Turns edges into a position and a size: Left 100 and Right 500 become x 100 and width 400.
    /// </summary>
    static void Put(Dictionary<string, object> record, Native.Rect place)
    {
        record["x"] = place.Left;
        record["y"] = place.Top;
        record["width"] = place.Right - place.Left;
        record["height"] = place.Bottom - place.Top;
    }

    /// <summary>
    /// Here "id" is the process, as `Focus` expects it, and not the window handle as in `Snapshot`.
    /// An app with two titled windows is therefore listed twice with the same ID.
    /// </summary>
    public static object Windows()
    {
        List<object> windows = new List<object>();
        foreach (IntPtr window in WithTitle())
        {
            uint process = ProcessOf(window);
            windows.Add(new Dictionary<string, object>
            {
                { "id", process }, { "app", ProgramOf(process).Name }, { "title", Native.TitleOf(window) },
            });
        }
        return new Dictionary<string, object> { { "windows", windows } };
    }

    public static object Focused()
    {
        IntPtr front = Native.GetForegroundWindow();
        if (front == IntPtr.Zero) throw new Failure("no-window-in-front");
        return new Dictionary<string, object> { { "app", AppOf(front) }, { "title", Native.TitleOf(front) } };
    }

    public static string AppOf(IntPtr window)
    {
        return ProgramOf(ProcessOf(window)).Name;
    }

    /// <summary>
    /// Brings only the frontmost titled window of the process forward, even if it has several.
    /// </summary>
    public static void Focus(int process)
    {
        foreach (IntPtr window in WithTitle())
        {
            if (ProcessOf(window) != process) continue;
            BringToFront(window);
            return;
        }
        throw new Failure("no-window-of-process", process.ToString());
    }

    /// <summary>
    /// Accepts any part of the program's name, but only the whole file name without its extension.
    /// "paint" matches the name "My Paint Tool" or the file "paint.exe", but not a file
    /// "paint2.exe" whose name lacks the word.
    /// </summary>
    public static void Activate(string app)
    {
        foreach (IntPtr window in WithTitle())
        {
            Program program = ProgramOf(ProcessOf(window));
            string file = Path.GetFileNameWithoutExtension(program.File);
            if (program.Name.IndexOf(app, StringComparison.CurrentCultureIgnoreCase) < 0
                && !string.Equals(file, app, StringComparison.OrdinalIgnoreCase)) continue;
            BringToFront(window);
            return;
        }
        throw new Failure("no-window-of-app", app);
    }

    static void BringToFront(IntPtr window)
    {
        const int restore = 9;
        // A minimised window would stay minimised when it becomes the front window, so it is
        // restored first.
        if (Native.IsIconic(window)) Native.ShowWindow(window, restore);
        // Windows lets only the thread that has the input change the front window, so this thread attaches to it.
        uint process;
        // Only the returned thread matters here; the process is a by-product of the call.
        uint holder = Native.GetWindowThreadProcessId(Native.GetForegroundWindow(), out process);
        uint own = Native.GetCurrentThreadId();
        Native.AttachThreadInput(own, holder, true);
        Native.SetForegroundWindow(window);
        // Detaches at once, because attached threads share their input state, such as the keyboard
        // focus.
        Native.AttachThreadInput(own, holder, false);
        // The window may need a moment to come to the front.
        for (int looks = 0; Native.GetForegroundWindow() != window; looks++)
        {
            // Ten pauses of 20 ms pass before this, so a window gets about 200 ms to come forward.
            if (looks == 10) throw new Failure("kept-behind");
            Thread.Sleep(20);
        }
    }

    static Dictionary<string, object> Describe(IntPtr window)
    {
        uint process = ProcessOf(window);
        Program program = ProgramOf(process);
        return new Dictionary<string, object>
        {
            { "pid", process }, { "name", program.Name }, { "bundle", program.File },
            { "cls", Native.ClassOf(window) }, { "title", Native.TitleOf(window) },
        };
    }

    /// <summary>Returns the visible windows from front to back, without those that Windows has cloaked.</summary>
    static List<IntPtr> Shown()
    {
        const int cloaked = 14;
        List<IntPtr> windows = new List<IntPtr>();
        bool complete = Native.EnumWindows((window, _) =>
        {
            int hidden;
            // The call returns 0 on success. If the state can't be read, the window counts as not
            // cloaked and stays in the list.
            bool kept = Native.DwmGetWindowAttribute(window, cloaked, out hidden, 4) == 0 && hidden != 0;
            if (Native.IsWindowVisible(window) && !kept) windows.Add(window);
            return true;
        }, IntPtr.Zero);
        // The visitor always returns true, so false can only mean that the listing itself failed.
        // A partial list would make windows seem closed.
        if (!complete) throw new Failure("unreadable-windows");
        return windows;
    }

    /// <summary>Returns the visible windows that have a title, without tool palettes and the desktop.</summary>
    static List<IntPtr> WithTitle()
    {
        const int toolWindow = 0x80;
        return Shown().FindAll(window => Native.TitleOf(window) != "" && (StyleOf(window) & toolWindow) == 0
            && Native.ClassOf(window) != "Progman");
    }

    static int StyleOf(IntPtr window)
    {
        const int extendedStyle = -20;
        return Native.GetWindowLong(window, extendedStyle);
    }

    /// <summary>Returns a window's visible bounds, without the invisible border around it.</summary>
    public static Native.Rect PlaceOf(IntPtr window)
    {
        const int frame = 9;
        Native.Rect place;
        // Falls back to the full bounds, including the border, if the visible frame can't be read.
        // 16 is the size of `Rect` in bytes: four integers of 4 bytes.
        if (Native.DwmGetWindowAttribute(window, frame, out place, 16) != 0) Native.GetWindowRect(window, out place);
        return place;
    }

    /// <summary>
    /// Whether clicks pass through a window, everywhere or only where it is transparent. Such a window may fill the
    /// whole screen, for example to show a desktop pet.
    /// </summary>
    static bool LetsClicksThrough(IntPtr window)
    {
        const int transparent = 0x20, layered = 0x80000;
        // One colour of the window is transparent, and clicks pass through wherever it is shown.
        const uint byColor = 1;
        int style = StyleOf(window);
        if ((style & transparent) != 0) return true;
        // Only layered windows can be transparent in parts, so all others take every click.
        if ((style & layered) == 0) return false;
        uint color, flags;
        byte alpha;
        // If the window has no alpha value as a whole, each pixel has its own.
        return !Native.GetLayeredWindowAttributes(window, out color, out alpha, out flags) || (flags & byColor) != 0;
    }

    static double AlphaOf(IntPtr window)
    {
        const uint byAlpha = 2;
        uint color, flags;
        byte alpha;
        bool layered = Native.GetLayeredWindowAttributes(window, out color, out alpha, out flags);
        // The alpha value counts only if its flag is set: 128 gives about 0.5. Every other window
        // is reported as opaque, even if its single pixels are transparent.
        return layered && (flags & byAlpha) != 0 ? alpha / 255.0 : 1;
    }

    /// <summary>Returns the app's process. The window of a Microsoft Store app belongs to another process.</summary>
    static uint ProcessOf(IntPtr window)
    {
        uint process;
        Native.GetWindowThreadProcessId(window, out process);
        if (Native.ClassOf(window) != "ApplicationFrameWindow") return process;
        // The frame holds a child window of the real app. The search stops at the first child of
        // another process; if there is none, the frame's own process is returned.
        uint app = process;
        Native.EnumChildWindows(window, (child, _) =>
        {
            uint owner;
            Native.GetWindowThreadProcessId(child, out owner);
            if (owner != process) app = owner;
            return app == process;
        }, IntPtr.Zero);
        return app;
    }

    static Program ProgramOf(uint process)
    {
        Program known;
        if (Programs.TryGetValue(process, out known)) return known;
        string path = Native.FileOf(process);
        Program program = new Program { File = path == null ? "" : Path.GetFileName(path).ToLowerInvariant() };
        // Prefers the description in the program file. Without one, "tool.exe" gives the name
        // "tool".
        program.Name = DescriptionOf(path) ?? Path.GetFileNameWithoutExtension(program.File);
        // Stored even if the path is unknown, so later calls don't ask for that process again.
        Programs[process] = program;
        return program;
    }

    /// <summary>
    /// Returns null for an unknown path, a blank description or a file that can't be found or read,
    /// so that `ProgramOf` falls back to the file name.
    /// </summary>
    static string DescriptionOf(string path)
    {
        try
        {
            string text = path == null ? null : FileVersionInfo.GetVersionInfo(path).FileDescription;
            return string.IsNullOrWhiteSpace(text) ? null : text.Trim();
        }
        catch (IOException)
        {
            return null;
        }
    }
}
