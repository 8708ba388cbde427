import AppKit

/// The key for push-to-talk. It can be a modifier key, such as the right Option key.
struct TalkKey {
  let code: Int64
  /// The flags of a modifier key; nil for an ordinary key. `own` is set only while this key is down, `either` also
  /// while the same modifier on the other side of the keyboard is.
  let modifier: (own: UInt64, either: CGEventFlags)?

  init?(code: Int64, kind: String) {
    self.code = code
    switch kind {
    // The bits of the right Option and the right Command key.
    case "option": modifier = (0x40, .maskAlternate)
    case "command": modifier = (0x10, .maskCommand)
    case "fn": modifier = (CGEventFlags.maskSecondaryFn.rawValue, .maskSecondaryFn)
    case "key": modifier = nil
    default: return nil
    }
  }

  /// Returns whether the event says that the key is down, or nil if it concerns another key.
  func isDown(in event: CGEvent, _ type: CGEventType) -> Bool? {
    guard event.getIntegerValueField(.keyboardEventKeycode) == code else { return nil }
    guard let modifier = modifier else { return type == .flagsChanged ? nil : type == .keyDown }
    return type == .flagsChanged ? event.flags.rawValue & modifier.own != 0 : nil
  }

  /// Whether the key is held down, by the current state of the keyboard instead of an event.
  var isHeld: Bool {
    guard let modifier = modifier else {
      return CGEventSource.keyState(.hidSystemState, key: CGKeyCode(code))
    }
    return CGEventSource.flagsState(.hidSystemState).contains(modifier.either)
  }
}

struct StopKey {
  let code: Int64
  let flags: CGEventFlags

  private static let names: [String: CGEventFlags] = [
    "opt": .maskAlternate, "cmd": .maskCommand, "ctrl": .maskControl, "shift": .maskShift,
  ]

  init(code: Int64, mods: String) {
    self.code = code
    flags = mods.split(separator: "+").reduce(into: []) { $0.formUnion(StopKey.names[String($1)] ?? []) }
  }

  func isPressed(in event: CGEvent) -> Bool {
    let all: CGEventFlags = [.maskAlternate, .maskCommand, .maskControl, .maskShift]
    return event.getIntegerValueField(.keyboardEventKeycode) == code
      && event.getIntegerValueField(.keyboardEventAutorepeat) == 0
      && event.flags.intersection(all) == flags
  }
}
