/*
 * Declares the Windows functions and the structures they exchange, with field order and sizes that
 * must match what Windows expects. Functions that need a buffer, a handle or a check of their
 * result are private, and `Send`, `TitleOf`, `ClassOf` and `FileOf` wrap them. The others are
 * called directly, so their callers have to check the results themselves.
 */
using System;
using System.Runtime.InteropServices;
using System.Text;

/// <summary>The functions of Windows that this program calls.</summary>
static class Native
{
    /// <summary>
    /// A special value that Windows recognises, not a real handle. With it, coordinates are real
    /// pixels on every monitor, whatever its scaling.
    /// </summary>
    public static readonly IntPtr PerMonitorAware = new IntPtr(-4);

    /// <summary>
    /// Holds edges, not a size: the width is Right minus Left. Callers that pass its size as 16
    /// rely on these four integers.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    public struct Rect
    {
        public int Left, Top, Right, Bottom;
    }

    /// <summary>
    /// The largest form of input, so it sets the size of `InputData` even when only keys are sent.
    /// Without it, `SendInput` would be given a wrong size and reject the input.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    public struct MouseInput
    {
        public int X, Y, Data;
        public uint Flags, Time;
        public IntPtr Extra;
    }

    [StructLayout(LayoutKind.Sequential)]
    public struct KeyInput
    {
        public ushort Key, Scan;
        public uint Flags, Time;
        public IntPtr Extra;
    }

    /// <summary>
    /// Both forms share the same memory, as in a C union, so only the one that `Input.Type` names
    /// may be filled in.
    /// </summary>
    [StructLayout(LayoutKind.Explicit)]
    public struct InputData
    {
        [FieldOffset(0)] public MouseInput Mouse;
        [FieldOffset(0)] public KeyInput Key;
    }

    /// <summary>
    /// `Type` 1 stands for a key, 0 for the mouse. In a 64-bit process, the structure takes 40
    /// bytes: 4 for the type, 4 of padding and 32 for the data.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    public struct Input
    {
        public uint Type;
        public InputData Data;
    }

    /// <summary>
    /// Returns true to go on and false to stop. It is called only while the listing function runs,
    /// so unlike a hook procedure it needn't be kept in a field.
    /// </summary>
    public delegate bool WindowVisitor(IntPtr window, IntPtr parameter);

    [DllImport("user32")] public static extern bool SetProcessDpiAwarenessContext(IntPtr context);
    [DllImport("user32")] static extern uint SendInput(uint count, Input[] inputs, int size);
    [DllImport("user32")] public static extern bool SetCursorPos(int x, int y);
    [DllImport("user32")] public static extern int GetSystemMetrics(int index);
    [DllImport("user32", CharSet = CharSet.Unicode)] public static extern short VkKeyScanEx(char character, IntPtr layout);
    [DllImport("user32")] public static extern IntPtr GetKeyboardLayout(uint thread);
    /// <summary>
    /// Also returns false when the visitor stops the listing, so the result shows a failure only if
    /// the visitor always returns true.
    /// </summary>
    [DllImport("user32")] public static extern bool EnumWindows(WindowVisitor visitor, IntPtr parameter);
    [DllImport("user32")] public static extern bool EnumChildWindows(IntPtr parent, WindowVisitor visitor, IntPtr parameter);
    [DllImport("user32")] public static extern IntPtr GetForegroundWindow();
    [DllImport("user32")] public static extern bool SetForegroundWindow(IntPtr window);
    [DllImport("user32")] public static extern bool AttachThreadInput(uint from, uint to, bool attach);
    [DllImport("user32")] public static extern bool ShowWindow(IntPtr window, int command);
    [DllImport("user32")] public static extern bool IsIconic(IntPtr window);
    [DllImport("user32")] public static extern bool IsWindowVisible(IntPtr window);
    [DllImport("user32")] public static extern uint GetWindowThreadProcessId(IntPtr window, out uint process);
    [DllImport("user32")] public static extern int GetWindowLong(IntPtr window, int index);
    [DllImport("user32")] public static extern bool GetWindowRect(IntPtr window, out Rect rectangle);
    [DllImport("user32")] public static extern bool GetLayeredWindowAttributes(IntPtr window, out uint color, out byte alpha, out uint flags);
    [DllImport("user32", CharSet = CharSet.Unicode)] static extern int GetWindowText(IntPtr window, StringBuilder text, int size);
    [DllImport("user32", CharSet = CharSet.Unicode)] static extern int GetClassName(IntPtr window, StringBuilder text, int size);
    /// <summary>
    /// The two declarations are the same function for different attributes. `size` must match the
    /// type of `value`: 4 for an integer, 16 for a `Rect`. Success is 0 here, not true.
    /// </summary>
    [DllImport("dwmapi")] public static extern int DwmGetWindowAttribute(IntPtr window, int attribute, out int value, int size);
    [DllImport("dwmapi")] public static extern int DwmGetWindowAttribute(IntPtr window, int attribute, out Rect value, int size);
    [DllImport("kernel32")] public static extern uint GetCurrentThreadId();
    [DllImport("kernel32")] static extern IntPtr OpenProcess(uint access, bool inherit, uint process);
    [DllImport("kernel32")] static extern bool CloseHandle(IntPtr handle);
    [DllImport("kernel32", CharSet = CharSet.Unicode)]
    static extern bool QueryFullProcessImageName(IntPtr process, uint flags, StringBuilder path, ref int size);

    /// <summary>
    /// Inputs passed in one call stay together, without other input in between. Windows returns how
    /// many it accepted, and anything less than all of them counts as a failure.
    /// </summary>
    public static void Send(params Input[] inputs)
    {
        if (SendInput((uint)inputs.Length, inputs, Marshal.SizeOf(typeof(Input))) != inputs.Length)
            throw new Failure("no-input");
    }

    public static string TitleOf(IntPtr window)
    {
        // Longer titles are cut to 511 characters, because the buffer also has to hold the final
        // null. A window without a title gives an empty text, which `Desktop.WithTitle` relies on.
        StringBuilder text = new StringBuilder(512);
        GetWindowText(window, text, text.Capacity);
        return text.ToString();
    }

    public static string ClassOf(IntPtr window)
    {
        StringBuilder text = new StringBuilder(256);
        GetClassName(window, text, text.Capacity);
        return text.ToString();
    }

    /// <summary>Returns a process's program file, even if it runs as administrator; null if it is unknown.</summary>
    public static string FileOf(uint process)
    {
        // This right is enough to ask for the file name, and Windows grants it even where fuller
        // access is denied.
        const uint limitedInformation = 0x1000;
        IntPtr handle = OpenProcess(limitedInformation, false, process);
        if (handle == IntPtr.Zero) return null;
        try
        {
            StringBuilder path = new StringBuilder(32768);
            // Counted in characters, not bytes. The call replaces it with the length of the path.
            int size = path.Capacity;
            return QueryFullProcessImageName(handle, 0, path, ref size) ? path.ToString() : null;
        }
        finally
        {
            // Runs on every way out once the process is open, as handles would otherwise pile up
            // with each new process.
            CloseHandle(handle);
        }
    }
}
