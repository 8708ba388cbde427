// Prints the controls of the front app's window, and with --ocr also texts that can only be recognised in a picture.
import AppKit

guard let app = NSWorkspace.shared.frontmostApplication else { fail("no-app-in-front") }
guard AXIsProcessTrusted() else { fail("accessibility") }

let (window, controls) = readControls(of: app.processIdentifier)
var elements = controls
if CommandLine.arguments.contains("--ocr"), let window {
  // Leaves out recognised texts that are the label of a control.
  elements += readTexts(in: window).filter { text in
    !controls.contains { control in
      control.frame.contains(CGPoint(x: text.frame.midX, y: text.frame.midY))
        && control.label.localizedCaseInsensitiveContains(text.label)
    }
  }
}
finish(["app": app.localizedName ?? "", "elements": elements.map(\.record)])
