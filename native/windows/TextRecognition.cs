/*
 * Copies a screen area into a bitmap, passes it through an in-memory file to the recogniser and
 * turns each line it finds into an `Element`. `Read` waits for every asynchronous step, so callers
 * get a finished list, and an area it can't handle gives an empty one.
 */
using System;
using System.Collections.Generic;
using System.Drawing;
using System.Drawing.Imaging;
using System.IO;
using Windows.Graphics.Imaging;
using Windows.Media.Ocr;

/// <summary>Recognises the texts in a part of the screen with the text recognition of Windows.</summary>
static class TextRecognition
{
    public static List<Element> Read(Native.Rect area)
    {
        List<Element> texts = new List<Element>();
        Size size = new Size(area.Right - area.Left, area.Bottom - area.Top);
        // Null if Windows can't recognise text in any of the person's languages.
        OcrEngine engine = OcrEngine.TryCreateFromUserProfileLanguages();
        if (engine == null || size.Width < 1 || size.Height < 1) return texts;
        // The engine takes no picture with a side longer than this, so the longer side decides.
        if (Math.Max(size.Width, size.Height) > OcrEngine.MaxImageDimension) return texts;

        using (MemoryStream file = new MemoryStream())
        {
            using (Bitmap picture = new Bitmap(size.Width, size.Height))
            using (Graphics canvas = Graphics.FromImage(picture))
            {
                canvas.CopyFromScreen(area.Left, area.Top, 0, 0, size);
                picture.Save(file, ImageFormat.Bmp);
            }
            // Saving has left the position at the end, where the decoder would find nothing to
            // read.
            file.Position = 0;
            BitmapDecoder decoder = BitmapDecoder.CreateAsync(file.AsRandomAccessStream()).AsTask().Result;
            using (SoftwareBitmap pixels = decoder.GetSoftwareBitmapAsync().AsTask().Result)
                foreach (OcrLine line in engine.RecognizeAsync(pixels).AsTask().Result.Lines)
                    texts.Add(ElementOf(line, area));
        }
        return texts;
    }

    static Element ElementOf(OcrLine line, Native.Rect area)
    {
        // Only words have bounds, so the line's box is their union. Words at 10 to 40 and 45 to 65
        // give left 10 and width 55.
        double left = double.MaxValue, top = double.MaxValue, right = 0, bottom = 0;
        foreach (OcrWord word in line.Words)
        {
            left = Math.Min(left, word.BoundingRect.X);
            top = Math.Min(top, word.BoundingRect.Y);
            right = Math.Max(right, word.BoundingRect.X + word.BoundingRect.Width);
            bottom = Math.Max(bottom, word.BoundingRect.Y + word.BoundingRect.Height);
        }
        // Word bounds count from the picture's corner. Adding the area's corner makes them screen
        // coordinates.
        return new Element(line.Text, "Text", area.Left + left, area.Top + top, right - left, bottom - top);
    }
}
