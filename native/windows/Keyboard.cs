/*
 * Types text and presses key combinations in whichever window has the input. `Type` sends
 * characters independently of the keyboard layout, while `Press` turns key names into virtual keys
 * first. Both build their input with `Event`, which tags it so that `KeyWatch` doesn't take it for
 * the person's talk key.
 */
using System;
using System.Collections.Generic;
using System.Threading;

static class Keyboard
{
    const uint Extended = 0x1, Up = 0x2, Unicode = 0x4;
    const ushort Shift = 0x10, Control = 0x11, Alt = 0x12, Enter = 0x0D, Tab = 0x09;

    /// <summary>
    /// The names must be in lower case, because `KeysOf` converts what it is given before looking
    /// here.
    /// </summary>
    static readonly Dictionary<string, ushort> Named = new Dictionary<string, ushort>
    {
        // Shortcuts for the Mac work too: Command means Ctrl.
        { "cmd", Control }, { "command", Control }, { "meta", Control }, { "⌘", Control },
        { "ctrl", Control }, { "control", Control }, { "strg", Control },
        { "alt", Alt }, { "option", Alt }, { "shift", Shift }, { "⇧", Shift }, { "umschalt", Shift },
        { "win", 0x5B }, { "windows", 0x5B }, { "super", 0x5B },
        { "enter", Enter }, { "return", Enter }, { "tab", Tab }, { "space", 0x20 }, { " ", 0x20 },
        { "escape", 0x1B }, { "esc", 0x1B }, { "backspace", 0x08 },
        { "delete", 0x2E }, { "del", 0x2E }, { "insert", 0x2D }, { "ins", 0x2D },
        { "left", 0x25 }, { "up", 0x26 }, { "right", 0x27 }, { "down", 0x28 },
        { "arrowleft", 0x25 }, { "arrowup", 0x26 }, { "arrowright", 0x27 }, { "arrowdown", 0x28 },
        { "home", 0x24 }, { "end", 0x23 }, { "pageup", 0x21 }, { "pagedown", 0x22 }, { "printscreen", 0x2C },
    };

    public static void Type(string text)
    {
        // A Windows line break becomes one character, so that it presses Enter once and not twice.
        // A character outside the basic plane, such as an emoji, is sent as its two UTF-16 halves.
        foreach (char unit in text.Replace("\r\n", "\n"))
        {
            // Line breaks and tabs are sent as key presses, to have the same effect as when a person types them.
            if (unit == '\n' || unit == '\r') Tap(Enter);
            else if (unit == '\t') Tap(Tab);
            else Native.Send(Event(0, unit, Unicode), Event(0, unit, Unicode | Up));
            // Paces the input: 1000 characters take at least 8 seconds.
            Thread.Sleep(8);
        }
    }

    /// <summary>Presses all keys together, and releases them in reverse order, even after a failure.</summary>
    public static void Press(List<string> names)
    {
        // Looks up all names before pressing anything, so an unknown one fails while no key is
        // down.
        List<ushort> keys = new List<ushort>();
        foreach (string name in names) keys.AddRange(KeysOf(name));
        // Counts the keys that really went down. If the third of three fails, it is 2, and only
        // the second and the first are released.
        int down = 0;
        try
        {
            for (; down < keys.Count; down++) Native.Send(Event(keys[down], 0, FlagsOf(keys[down])));
        }
        finally
        {
            while (down-- > 0) Native.Send(Event(keys[down], 0, FlagsOf(keys[down]) | Up));
        }
    }

    static void Tap(ushort key)
    {
        Native.Send(Event(key, 0, 0), Event(key, 0, Up));
    }

    static IEnumerable<ushort> KeysOf(string given)
    {
        // Trimming would leave nothing of a single space, which is a key of its own.
        string name = given == " " ? given : given.Trim().ToLowerInvariant();
        ushort key;
        int number;
        if (Named.TryGetValue(name, out key)) return new[] { key };
        // "f1" gives 0x70 and "f24" gives 0x87. A plain "f" has no number and goes on to the
        // character lookup.
        if (name.StartsWith("f") && int.TryParse(name.Substring(1), out number) && number >= 1 && number <= 24)
            return new[] { (ushort)(0x6F + number) };
        // The name is already in lower case, so "A" means the key without Shift. Longer unknown
        // names and characters missing from the layout both end as -1.
        short found = name.Length == 1 ? Native.VkKeyScanEx(name[0], LayoutInFront()) : (short)-1;
        if (found == -1) throw new Failure("unknown-key", given);
        // The upper byte says which modifier keys the character needs.
        List<ushort> keys = new List<ushort>();
        // Modifiers come before the key, because `Press` keeps this order. On a German layout, "@"
        // gives 0x651: Ctrl, Alt and the Q key, which together act as Alt Gr.
        if ((found & 0x100) != 0) keys.Add(Shift);
        if ((found & 0x200) != 0) keys.Add(Control);
        if ((found & 0x400) != 0) keys.Add(Alt);
        keys.Add((ushort)(found & 0xFF));
        return keys;
    }

    /// <summary>
    /// Each thread has its own layout, so the one of the front window decides which key produces a
    /// character there.
    /// </summary>
    static IntPtr LayoutInFront()
    {
        uint process;
        return Native.GetKeyboardLayout(Native.GetWindowThreadProcessId(Native.GetForegroundWindow(), out process));
    }

    /// <summary>Returns `Extended` for keys such as the arrows. Without it, they are those of the number pad.</summary>
    static uint FlagsOf(ushort key)
    {
        return (key >= 0x21 && key <= 0x28) || key == 0x2C || key == 0x2D || key == 0x2E || key == 0x5B ? Extended : 0;
    }

    /// <summary>
    /// With the `Unicode` flag, `key` is 0 and `scan` carries the character itself instead of a
    /// scan code.
    /// </summary>
    static Native.Input Event(ushort key, ushort scan, uint flags)
    {
        Native.Input input = new Native.Input { Type = 1 };
        input.Data.Key.Key = key;
        input.Data.Key.Scan = scan;
        input.Data.Key.Flags = flags;
        input.Data.Key.Extra = KeyWatch.AgentKeys;
        return input;
    }
}
