/*
 * Lists the labelled controls of the front window through UI Automation and, on request, the texts
 * recognised on its area of the screen. `Scan` picks the window, `Read` turns its controls into
 * `Element` objects, and these become plain records for the answer.
 */
using System;
using System.Collections.Generic;
using System.Windows;
using System.Windows.Automation;

/// <summary>Reads the controls of the window in front.</summary>
static class Controls
{
    /// <summary>
    /// Limits the controls only; recognised texts are added on top.
    /// </summary>
    const int Most = 400;

    public static object Scan(bool withTexts)
    {
        IntPtr front = Native.GetForegroundWindow();
        if (front == IntPtr.Zero) throw new Failure("no-window-in-front");
        List<Element> elements = Read(front);
        if (withTexts)
        {
            // Counted before texts are added, so that each text is compared with the controls and
            // not with earlier texts.
            int controls = elements.Count;
            foreach (Element text in TextRecognition.Read(Desktop.PlaceOf(front)))
                // Leaves out recognised texts that are the label of a control.
                if (!elements.GetRange(0, controls).Exists(control => control.Shows(text))) elements.Add(text);
        }
        return new Dictionary<string, object>
        {
            { "app", Desktop.AppOf(front) }, { "elements", elements.ConvertAll(element => element.Record()) },
        };
    }

    static List<Element> Read(IntPtr window)
    {
        // Requests all properties at once, because separate requests would be slow.
        CacheRequest wanted = new CacheRequest();
        wanted.Add(AutomationElement.NameProperty);
        wanted.Add(AutomationElement.ControlTypeProperty);
        wanted.Add(AutomationElement.BoundingRectangleProperty);
        Condition shown = new AndCondition(
            Automation.ControlViewCondition, new PropertyCondition(AutomationElement.IsOffscreenProperty, false));
        List<Element> elements = new List<Element>();
        // `Cached` holds only the properties added above. Reading another one throws until it is
        // added there too.
        using (wanted.Activate())
        {
            foreach (AutomationElement found in AutomationElement.FromHandle(window).FindAll(TreeScope.Descendants, shown))
            {
                Rect place = found.Cached.BoundingRectangle;
                string label = (found.Cached.Name ?? "").Trim();
                // Without a label or a visible area, a control can be neither named nor pointed
                // at.
                if (label == "" || place.IsEmpty || place.Width < 1 || place.Height < 1) continue;
                // For example, "ControlType.Button" becomes "Button".
                string role = found.Cached.ControlType.ProgrammaticName.Replace("ControlType.", "");
                elements.Add(new Element(label, role, place.X, place.Y, place.Width, place.Height));
                if (elements.Count == Most) break;
            }
        }
        return elements;
    }
}
