import AppKit

/// Returns the bounds of all menus and icons in the menu bar, on every display.
func menuBarItems() -> [CGRect] {
  menus() + icons()
}

/// Returns an empty list without the permission to read controls.
private func menus() -> [CGRect] {
  guard let app = NSWorkspace.shared.menuBarOwningApplication else { return [] }
  // An app that hangs never responds.
  AXUIElementSetMessagingTimeout(AXUIElementCreateSystemWide(), 1)
  guard let bar = elementOf(AXUIElementCreateApplication(app.processIdentifier), kAXMenuBarAttribute)
  else { return [] }
  let titles = value(bar, kAXChildrenAttribute) as? [AXUIElement] ?? []
  return titles.compactMap { frameOf($0) }
}

/// Returns the bounds of the menu bar's icons. Each icon has a window of its own.
private func icons() -> [CGRect] {
  let level = Int(CGWindowLevelForKey(.statusWindow))
  let windows = CGWindowListCopyWindowInfo(.optionOnScreenOnly, kCGNullWindowID) as? [[String: Any]] ?? []
  return windows.compactMap { window in
    guard window[kCGWindowLayer as String] as? Int == level,
      let bounds = window[kCGWindowBounds as String] as? NSDictionary
    else { return nil }
    return CGRect(dictionaryRepresentation: bounds as CFDictionary)
  }
}
