using System;
using System.Collections.Concurrent;
using System.ComponentModel;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using System.Threading;

/// <summary>Hears the talk key in every app and lets it pass, until standard input closes.</summary>
static class KeyWatch
{
    /// <summary>Keys that agents press carry it: an agent must not start to record the person.</summary>
    public static readonly IntPtr AgentKeys = new IntPtr(0x5A415649);

    const int KeyboardHook = 13;
    const int KeyDown = 0x100, SystemKeyDown = 0x104, TimerMessage = 0x113;
    /// <summary>Windows sends a left Ctrl of its own with each Alt Gr.</summary>
    const uint AltGrControl = 0x21D;
    /// <summary>The same key types characters: whoever does that is quicker.</summary>
    const int HoldMs = 150;
    const uint LookMs = 50;

    enum Press { None, Early, Held }

    delegate IntPtr HookProcedure(int code, IntPtr message, IntPtr data);

    [StructLayout(LayoutKind.Sequential)]
    struct KeyData
    {
        public uint Key, Scan, Flags, Time;
        public IntPtr Extra;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct Message
    {
        public IntPtr Window;
        public uint Number;
        public IntPtr First, Second;
        public uint Time;
        public int X, Y;
    }

    [DllImport("user32", SetLastError = true)]
    static extern IntPtr SetWindowsHookEx(int hook, HookProcedure procedure, IntPtr module, uint thread);
    [DllImport("user32")] static extern IntPtr CallNextHookEx(IntPtr hook, int code, IntPtr message, IntPtr data);
    [DllImport("user32")] static extern int GetMessage(out Message message, IntPtr window, uint first, uint last);
    [DllImport("user32")] static extern UIntPtr SetTimer(IntPtr window, UIntPtr id, uint time, IntPtr procedure);
    [DllImport("user32")] static extern bool KillTimer(IntPtr window, UIntPtr id);
    [DllImport("user32")] static extern short GetAsyncKeyState(int key);
    [DllImport("kernel32", CharSet = CharSet.Unicode)] static extern IntPtr GetModuleHandle(string name);

    // Windows calls it as long as this program runs, so it has to stay in memory.
    static readonly HookProcedure Procedure = Hear;
    static readonly BlockingCollection<string> Lines = new BlockingCollection<string>();
    static int talkKey;
    static Press press = Press.None;
    static int downSince;
    static UIntPtr timer = UIntPtr.Zero;

    public static void Run(int key)
    {
        talkKey = key;
        if (SetWindowsHookEx(KeyboardHook, Procedure, GetModuleHandle(null), 0) == IntPtr.Zero)
            throw new Win32Exception();
        Start(Write);
        Start(AwaitEnd);
        Report("ready");
        Message message;
        while (GetMessage(out message, IntPtr.Zero, 0, 0) > 0)
            if (message.Number == TimerMessage) Look();
    }

    static void Start(ThreadStart work)
    {
        new Thread(work) { IsBackground = true }.Start();
    }

    /// <summary>The application has ended, however that happened.</summary>
    static void AwaitEnd()
    {
        byte[] bytes = new byte[256];
        using (Stream input = Console.OpenStandardInput())
            while (input.Read(bytes, 0, bytes.Length) > 0) { }
        Environment.Exit(0);
    }

    /// <summary>Apart from the hook: Windows drops one that takes its time.</summary>
    static void Write()
    {
        using (Stream output = Console.OpenStandardOutput())
            foreach (string line in Lines.GetConsumingEnumerable())
            {
                byte[] bytes = Encoding.ASCII.GetBytes(line);
                output.Write(bytes, 0, bytes.Length);
                output.Flush();
            }
    }

    static void Report(string type)
    {
        Lines.Add("{\"type\":\"" + type + "\"}\n");
    }

    static IntPtr Hear(int code, IntPtr message, IntPtr data)
    {
        if (code >= 0)
        {
            KeyData key = (KeyData)Marshal.PtrToStructure(data, typeof(KeyData));
            int kind = message.ToInt32();
            if (key.Extra != AgentKeys && key.Scan != AltGrControl)
                Hear((int)key.Key, kind == KeyDown || kind == SystemKeyDown);
        }
        return CallNextHookEx(IntPtr.Zero, code, message, data);
    }

    static void Hear(int key, bool down)
    {
        if (key != talkKey)
        {
            // Together with another key it means something else, and Escape takes it back.
            if (down) End("cancel");
        }
        else if (!down) End("up");
        else if (press == Press.None)
        {
            press = Press.Early;
            downSince = Environment.TickCount;
            timer = SetTimer(IntPtr.Zero, UIntPtr.Zero, LookMs, IntPtr.Zero);
        }
    }

    static void Look()
    {
        // A message may still come after the timer's end.
        if (press == Press.None) return;
        // The release can get lost in programs that run as administrator: nothing is sent that nobody let go.
        if ((GetAsyncKeyState(talkKey) & 0x8000) == 0) End("cancel");
        else if (press == Press.Early && unchecked(Environment.TickCount - downSince) >= HoldMs)
        {
            press = Press.Held;
            Report("down");
        }
    }

    static void End(string how)
    {
        if (press == Press.Held) Report(how);
        if (press != Press.None) KillTimer(IntPtr.Zero, timer);
        press = Press.None;
    }
}
