import ApplicationServices
import Foundation

private let mostElements = 400
private let mostLooks = 4_000
/// The time limit for reading controls, which leaves time for text recognition.
private let seconds = 8.0

/// Returns the bounds of the app's front window, and its controls, outer ones first.
func readControls(of pid: pid_t) -> (window: CGRect?, controls: [Element]) {
  let app = AXUIElementCreateApplication(pid)
  // An app that hangs never responds. A timeout on the system-wide element applies to the controls of all apps.
  AXUIElementSetMessagingTimeout(AXUIElementCreateSystemWide(), 2)
  guard let window = elementOf(app, kAXFocusedWindowAttribute) ?? elementOf(app, kAXMainWindowAttribute),
    let visible = frameOf(window)
  else { return (nil, []) }

  let end = Date(timeIntervalSinceNow: seconds)
  var found: [Element] = []
  var queue = [window]
  var next = 0
  while next < queue.count, next < mostLooks, found.count < mostElements, Date() < end {
    let current = queue[next]
    next += 1
    queue += value(current, kAXChildrenAttribute) as? [AXUIElement] ?? []
    // The first element is the window itself, so it is skipped.
    guard next > 1, let frame = frameOf(current), frame.width > 0, frame.height > 0,
      visible.intersects(frame), let label = labelOf(current)
    else { continue }
    let role = text(current, kAXRoleAttribute) ?? ""
    found.append(Element(label: label, role: role.replacingOccurrences(of: "AX", with: ""), frame: frame))
  }
  return (visible, found)
}

private func text(_ element: AXUIElement, _ name: String) -> String? {
  let text = (value(element, name) as? String)?.trimmingCharacters(in: .whitespacesAndNewlines) ?? ""
  return text.isEmpty ? nil : String(text.prefix(200))
}

private func labelOf(_ element: AXUIElement) -> String? {
  for name in [kAXTitleAttribute, kAXDescriptionAttribute, kAXPlaceholderValueAttribute] {
    if let label = text(element, name) { return label }
  }
  // The content of a password field must never be read.
  if text(element, kAXSubroleAttribute) == kAXSecureTextFieldSubrole { return nil }
  return text(element, kAXValueAttribute) ?? text(element, kAXHelpAttribute)
}
