using System;
using System.Runtime.InteropServices;

/// <summary>
/// Finds the visible keys of the touch keyboard through a service of Windows. Its window doesn't help: it always
/// exists, is as large as the screen, and is invisible most of the time.
/// </summary>
static class TouchKeyboard
{
    [ComImport, Guid("D5120AA3-46BA-44C5-822D-CA8092C1FC72")]
    class InputPane
    {
    }

    [ComImport, Guid("5752238B-24F0-495A-82F1-2FD593056796"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    interface IInputPane
    {
        // Methods are called by their position, so the unused ones before `Location` must be declared too.
        [PreserveSig] int Advise(IntPtr window, IntPtr handler, out int cookie);
        [PreserveSig] int AdviseWithWindow(IntPtr window, IntPtr handler, out int cookie);
        [PreserveSig] int Unadvise(int cookie);
        [PreserveSig] int Location(out Native.Rect place);
    }

    /// <summary>Returns the bounds of the visible keys, or an empty rectangle.</summary>
    public static Native.Rect Place()
    {
        try
        {
            Native.Rect place;
            return ((IInputPane)new InputPane()).Location(out place) == 0 ? place : new Native.Rect();
        }
        catch (COMException)
        {
            // This Windows has no touch keyboard.
            return new Native.Rect();
        }
        catch (InvalidCastException)
        {
            return new Native.Rect();
        }
    }
}
