using System;
using System.Threading;

static class Pointer
{
    const uint LeftDown = 0x2, LeftUp = 0x4, RightDown = 0x8, RightUp = 0x10, Wheel = 0x800, WheelSideways = 0x1000;

    public static void Move(int x, int y)
    {
        // Called twice, because the first call can miss the point between displays with different scaling.
        Native.SetCursorPos(x, y);
        if (!Native.SetCursorPos(x, y)) throw new Failure("pointer-held");
        Thread.Sleep(15);
    }

    public static void Click(int x, int y, string button)
    {
        Move(x, y);
        const int buttonsSwapped = 23;
        // Windows expects the physical button of the mouse, and left-handed people may have swapped the two.
        bool right = (button == "right") != (Native.GetSystemMetrics(buttonsSwapped) != 0);
        for (int count = button == "double" ? 2 : 1; count > 0; count--)
            Native.Send(Event(right ? RightDown : LeftDown), Event(right ? RightUp : LeftUp));
    }

    /// <summary>Scrolls by a distance in points. Positive values scroll down and to the right.</summary>
    public static void Scroll(int x, int y, int deltaX, int deltaY)
    {
        Move(x, y);
        if (deltaY != 0) Native.Send(Event(Wheel, -Notches(deltaY)));
        if (deltaX != 0) Native.Send(Event(WheelSideways, Notches(deltaX)));
    }

    /// <summary>Converts points to wheel units: one notch is 120 units, and scrolls about 100 points.</summary>
    static int Notches(int points)
    {
        return (int)Math.Max(-120000, Math.Min(120000, points * 1.2));
    }

    static Native.Input Event(uint flags, int data = 0)
    {
        Native.Input input = new Native.Input();
        input.Data.Mouse.Flags = flags;
        input.Data.Mouse.Data = data;
        return input;
    }
}
