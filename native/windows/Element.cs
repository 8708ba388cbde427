/*
 * Holds the label, role and bounds of a control or recognised text, tells whether a text merely
 * repeats a control's label, and turns itself into a record with whole numbers.
 */
using System;
using System.Collections.Generic;

class Element
{
    readonly string label, role;
    readonly double x, y, width, height;

    public Element(string label, string role, double x, double y, double width, double height)
    {
        // Keeps the answer small. `Shows` also searches only this shortened label.
        this.label = label.Length > 200 ? label.Substring(0, 200) : label;
        this.role = role;
        this.x = x;
        this.y = y;
        this.width = width;
        this.height = height;
    }

    /// <summary>Whether a recognised text is on this element and part of its label.</summary>
    public bool Shows(Element text)
    {
        // Testing the middle tolerates recognised bounds that stick out a little. The right and
        // bottom edges don't belong to the element: x 10 and width 20 cover 10 up to just below
        // 30.
        double middleX = text.x + text.width / 2, middleY = text.y + text.height / 2;
        return middleX >= x && middleX < x + width && middleY >= y && middleY < y + height
            && label.IndexOf(text.label, StringComparison.CurrentCultureIgnoreCase) >= 0;
    }

    public object Record()
    {
        return new Dictionary<string, object>
        {
            { "label", label }, { "role", role }, { "x", Whole(x) }, { "y", Whole(y) },
            { "width", Whole(width) }, { "height", Whole(height) },
        };
    }

    static int Whole(double value)
    {
        return (int)Math.Round(value);
    }
}
