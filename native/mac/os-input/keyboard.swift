import AppKit
import Carbon.HIToolbox

private func post(_ code: Int, down: Bool, flags: CGEventFlags = [], text: [UniChar] = []) {
  guard let event = CGEvent(keyboardEventSource: nil, virtualKey: CGKeyCode(code), keyDown: down) else {
    fail("no-key-event")
  }
  event.flags = flags
  event.setIntegerValueField(.eventSourceUserData, value: agentKeys)
  if !text.isEmpty { event.keyboardSetUnicodeString(stringLength: text.count, unicodeString: text) }
  event.post(tap: .cghidEventTap)
  usleep(4_000)
}

func typeText(_ text: String) {
  for character in text {
    // The parent is process 1 if the application has ended. Then nobody could stop the typing any more.
    if getppid() == 1 { exit(1) }
    // Line breaks and tabs are sent as key presses, to have the same effect as when a person types them.
    let code = character.isNewline ? kVK_Return : character == "\t" ? kVK_Tab : 0
    let units = code == 0 ? Array(String(character).utf16) : []
    post(code, down: true, text: units)
    post(code, down: false, text: units)
  }
}

/// Presses all keys together, and releases them in reverse order.
func press(_ names: [String]) {
  let keys = names.map { name -> Key in
    guard let key = findKey(name) else { fail("unknown-key", of: name) }
    return key
  }
  // Only modifiers are held for the following keys. The Shift that a symbol needs applies to the symbol alone.
  var held: CGEventFlags = []
  for key in keys {
    if key.isModifier { held.formUnion(key.flags) }
    post(key.code, down: true, flags: held.union(key.flags))
  }
  for key in keys.reversed() {
    if key.isModifier { held.subtract(key.flags) }
    post(key.code, down: false, flags: key.isModifier ? held : held.union(key.flags))
  }
}

private struct Key {
  var code: Int
  var flags: CGEventFlags = []
  var isModifier = false
}

private let modifiers: [(names: [String], code: Int, flag: CGEventFlags)] = [
  (["cmd", "command", "meta", "super", "⌘"], kVK_Command, .maskCommand),
  (["shift", "⇧"], kVK_Shift, .maskShift),
  (["alt", "option", "opt", "⌥"], kVK_Option, .maskAlternate),
  (["ctrl", "control", "strg", "⌃"], kVK_Control, .maskControl),
  (["fn"], kVK_Function, .maskSecondaryFn),
]

private let named: [String: Int] = [
  "enter": kVK_Return, "return": kVK_Return, "tab": kVK_Tab, "space": kVK_Space,
  "escape": kVK_Escape, "esc": kVK_Escape,
  "backspace": kVK_Delete, "delete": kVK_Delete, "forwarddelete": kVK_ForwardDelete, "del": kVK_ForwardDelete,
  "up": kVK_UpArrow, "down": kVK_DownArrow, "left": kVK_LeftArrow, "right": kVK_RightArrow,
  "arrowup": kVK_UpArrow, "arrowdown": kVK_DownArrow, "arrowleft": kVK_LeftArrow, "arrowright": kVK_RightArrow,
  "home": kVK_Home, "end": kVK_End, "pageup": kVK_PageUp, "pagedown": kVK_PageDown,
  "f1": kVK_F1, "f2": kVK_F2, "f3": kVK_F3, "f4": kVK_F4, "f5": kVK_F5, "f6": kVK_F6,
  "f7": kVK_F7, "f8": kVK_F8, "f9": kVK_F9, "f10": kVK_F10, "f11": kVK_F11, "f12": kVK_F12,
]

private func findKey(_ name: String) -> Key? {
  let name = name == " " ? "space" : name.trimmingCharacters(in: .whitespaces).lowercased()
  if let modifier = modifiers.first(where: { $0.names.contains(name) }) {
    return Key(code: modifier.code, flags: modifier.flag, isModifier: true)
  }
  if let code = named[name] { return Key(code: code) }
  return keyThatTypes(name)
}

/// Finds the key for a character in the person's keyboard layout, where Y and Z may be swapped and symbols need Shift.
private func keyThatTypes(_ character: String) -> Key? {
  guard
    let source = TISCopyCurrentASCIICapableKeyboardLayoutInputSource()?.takeRetainedValue(),
    let property = TISGetInputSourceProperty(source, kTISPropertyUnicodeKeyLayoutData)
  else { return nil }
  let data = Unmanaged<CFData>.fromOpaque(property).takeUnretainedValue()
  // The bytes below are valid only as long as these objects exist.
  defer { withExtendedLifetime((source, data)) {} }
  guard let bytes = CFDataGetBytePtr(data) else { return nil }
  return bytes.withMemoryRebound(to: UCKeyboardLayout.self, capacity: 1) { layout -> Key? in
    for shift in [false, true] {
      for code in 0..<128 {
        var dead: UInt32 = 0
        var length = 0
        var units = [UniChar](repeating: 0, count: 4)
        let status = UCKeyTranslate(
          layout, UInt16(code), UInt16(kUCKeyActionDown), shift ? UInt32(shiftKey >> 8) : 0,
          UInt32(LMGetKbdType()), OptionBits(kUCKeyTranslateNoDeadKeysMask), &dead, units.count, &length, &units)
        guard status == noErr, String(utf16CodeUnits: units, count: length) == character else { continue }
        return Key(code: code, flags: shift ? .maskShift : [])
      }
    }
    return nil
  }
}
