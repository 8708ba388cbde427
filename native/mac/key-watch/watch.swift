import AppKit

/// How long the talk key must be held to start a recording. A shorter press may be typing.
private let holdSeconds = 0.15
private let lookSeconds = 0.25
/// The key code that macOS sends in addition to that of Fn.
private let globeKey: Int64 = 179

final class KeyWatch {
  private enum Press {
    case none
    /// The key is down, but not yet long enough to start a recording.
    case early
    case held
  }

  private let key: TalkKey
  private let stop: StopKey?
  private var tap: CFMachPort?
  private var press = Press.none
  private var timer: Timer?

  init(key: TalkKey, stop: StopKey?) {
    self.key = key
    self.stop = stop
  }

  /// Returns false if the system doesn't allow this program to watch keys.
  func start() -> Bool {
    let types: [CGEventType] = [.keyDown, .keyUp, .flagsChanged]
    let mask = types.reduce(CGEventMask(0)) { $0 | CGEventMask(1) << CGEventMask($1.rawValue) }
    tap = CGEvent.tapCreate(
      tap: .cgSessionEventTap, place: .headInsertEventTap, options: .listenOnly, eventsOfInterest: mask,
      callback: { _, type, event, watch in
        if let watch = watch {
          Unmanaged<KeyWatch>.fromOpaque(watch).takeUnretainedValue().hear(type, event)
        }
        return Unmanaged.passUnretained(event)
      },
      userInfo: Unmanaged.passUnretained(self).toOpaque())
    guard let tap = tap else { return false }
    CFRunLoopAddSource(CFRunLoopGetMain(), CFMachPortCreateRunLoopSource(nil, tap, 0), .commonModes)
    CGEvent.tapEnable(tap: tap, enable: true)
    return true
  }

  private func hear(_ type: CGEventType, _ event: CGEvent) {
    if type == .tapDisabledByTimeout || type == .tapDisabledByUserInput {
      // While macOS sent no events, the release of the talk key may have been missed.
      cancel()
      if let tap = tap { CGEvent.tapEnable(tap: tap, enable: true) }
      return
    }
    if type == .keyDown, let stop = stop, stop.isPressed(in: event) {
      let sender = event.getIntegerValueField(.eventSourceUnixProcessID)
      report(["type": "stop", "synthetic": sender != 0])
    }
    if event.getIntegerValueField(.eventSourceUserData) == agentKeys { return }
    if event.getIntegerValueField(.keyboardEventKeycode) == globeKey { return }
    switch key.isDown(in: event, type) {
    // Key repeats are ignored, so that a cancelled press doesn't start again while the key is still down.
    case true?: if event.getIntegerValueField(.keyboardEventAutorepeat) == 0 { down() }
    case false?: up()
    // Any other key cancels the recording: it may belong to another app's shortcut, and Escape means to cancel.
    case nil: if type != .keyUp { cancel() }
    }
  }

  private func down() {
    guard press == .none else { return }
    press = .early
    wait(holdSeconds, repeats: false) {
      self.press = .held
      report(["type": "down"])
      // Some keyboards never report certain keys as held. For those, the timer below would cancel the recording.
      guard self.key.isHeld else { return }
      self.wait(lookSeconds, repeats: true) {
        if !self.key.isHeld { self.cancel() }
      }
    }
  }

  private func up() {
    if press == .held { report(["type": "up"]) }
    end()
  }

  /// Cancels the recording, so that it isn't sent. Also called if macOS hid the key's release, as in a password field.
  private func cancel() {
    if press == .held { report(["type": "cancel"]) }
    end()
  }

  private func end() {
    press = .none
    timer?.invalidate()
    timer = nil
  }

  private func wait(_ seconds: TimeInterval, repeats: Bool, _ then: @escaping () -> Void) {
    timer?.invalidate()
    timer = Timer.scheduledTimer(withTimeInterval: seconds, repeats: repeats) { _ in then() }
  }
}
