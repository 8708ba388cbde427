import AppKit

private func post(_ type: CGEventType, _ point: CGPoint, _ button: CGMouseButton, count: Int64 = 0) {
  guard let event = CGEvent(mouseEventSource: nil, mouseType: type, mouseCursorPosition: point, mouseButton: button)
  else { fail("no-pointer-event") }
  // Ignores modifier keys that the person is holding.
  event.flags = []
  event.setIntegerValueField(.mouseEventClickState, value: count)
  event.post(tap: .cghidEventTap)
  // Gives apps time to process each event.
  usleep(15_000)
}

func move(to point: CGPoint) {
  post(.mouseMoved, point, .left)
}

func click(at point: CGPoint, _ kind: String) {
  move(to: point)
  let right = kind == "right"
  let button: CGMouseButton = right ? .right : .left
  for count in 1...(kind == "double" ? 2 : 1) {
    post(right ? .rightMouseDown : .leftMouseDown, point, button, count: Int64(count))
    post(right ? .rightMouseUp : .leftMouseUp, point, button, count: Int64(count))
  }
}

private func amount(_ points: Double) -> Int32 {
  Int32(max(-100_000, min(100_000, points)))
}

/// Scrolls by a distance in points. Positive values scroll down and to the right.
func scroll(at point: CGPoint, x: Double, y: Double) {
  move(to: point)
  guard
    let event = CGEvent(
      scrollWheelEvent2Source: nil, units: .pixel, wheelCount: 2,
      wheel1: amount(-y), wheel2: amount(-x), wheel3: 0)
  else { fail("no-pointer-event") }
  event.flags = []
  event.post(tap: .cghidEventTap)
  usleep(15_000)
}
