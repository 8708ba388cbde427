import AppKit

/// Describes a display in points, measured from its left edge. If it has no notch, only its id and size are included.
func describe(_ screen: NSScreen, _ items: [CGRect]) -> [String: Any]? {
  guard let id = screen.deviceDescription[NSDeviceDescriptionKey(rawValue: "NSScreenNumber")] as? CGDirectDisplayID
  else { return nil }
  let bounds = CGDisplayBounds(id)
  var display: [String: Any] = ["id": Int(id), "width": whole(bounds.width), "height": whole(bounds.height)]

  let height = screen.safeAreaInsets.top
  guard height > 0, let before = screen.auxiliaryTopLeftArea, let after = screen.auxiliaryTopRightArea
  else { return display }
  let left = before.width
  let right = after.minX - screen.frame.minX
  display["notch"] = ["left": whole(left), "right": whole(right), "height": whole(height)]

  // Extend the area, because the menu bar is slightly taller than the notch.
  let bar = CGRect(x: bounds.minX, y: bounds.minY, width: bounds.width, height: height)
    .insetBy(dx: 0, dy: -height / 2)
  let here = items.filter { bar.contains($0) }.map { $0.offsetBy(dx: -bounds.minX, dy: 0) }
  // The menus are left of the notch. If they are unknown, all the space there counts as taken.
  let menusEnd = here.filter { $0.minX < left }.map { $0.maxX }.max() ?? left
  let iconsBegin = here.filter { $0.maxX > right }.map { $0.minX }.min() ?? bounds.width
  display["room"] = ["left": whole(max(0, left - menusEnd)), "right": whole(max(0, iconsBegin - right))]
  return display
}

private func whole(_ points: CGFloat) -> Int {
  Int(points.rounded())
}
