using System;
using System.Collections.Concurrent;
using System.ComponentModel;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using System.Threading;

/// <summary>Reports presses of the talk key in all apps, without blocking them, until standard input closes.</summary>
static class KeyWatch
{
    /// <summary>Tag of the key events that agents produce. They must never start a push-to-talk recording.</summary>
    public static readonly IntPtr AgentKeys = new IntPtr(0x5A415649);

    const int KeyboardHook = 13;
    const int KeyDown = 0x100, SystemKeyDown = 0x104, TimerMessage = 0x113;
    /// <summary>Scan code of the additional left Ctrl that Windows sends with each Alt Gr.</summary>
    const uint AltGrControl = 0x21D;
    /// <summary>How long the talk key must be held to start a recording. A shorter press may be typing.</summary>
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

    // Kept in a field, so that it isn't garbage collected while Windows still calls it.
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

    /// <summary>Exits when standard input closes: that happens when the application ends, even by a crash.</summary>
    static void AwaitEnd()
    {
        byte[] bytes = new byte[256];
        using (Stream input = Console.OpenStandardInput())
            while (input.Read(bytes, 0, bytes.Length) > 0) { }
        Environment.Exit(0);
    }

    /// <summary>Prints the reports on a separate thread, because Windows removes a hook that takes too long.</summary>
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
            // Any other key cancels the recording: it may belong to another app's shortcut, and Escape means to cancel.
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
        // A timer message may still arrive after the timer was stopped.
        if (press == Press.None) return;
        // Programs that run as administrator can hide the key's release. In that case, the recording must not be sent.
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
