import ApplicationServices
import Foundation

private let mostElements = 400
private let mostLooks = 4_000
/// Text recognition needs time too.
private let seconds = 8.0

/// The window in front and its controls, the outer before the inner.
func readControls(of pid: pid_t) -> (window: CGRect?, controls: [Element]) {
  let app = AXUIElementCreateApplication(pid)
  // An app that hangs answers nothing. Set for the whole system, it holds for each of the app's controls too.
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
    // The window itself comes first.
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
  // What stands in a password field is nobody's business.
  if text(element, kAXSubroleAttribute) == kAXSecureTextFieldSubrole { return nil }
  return text(element, kAXValueAttribute) ?? text(element, kAXHelpAttribute)
}
