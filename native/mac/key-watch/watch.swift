import AppKit

/// The talk key may also be needed for typing, so shorter presses are ignored.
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
      // Events may have been missed in the meantime, such as the release of the key.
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
      // Some keyboards don't report every key as held. The timer below would then cancel the recording.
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

  /// Also called if the key's release wasn't reported, as in a password field. Only a release may send the recording.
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
