// Reports presses of the talk key and the stop shortcut in all apps, without blocking them. Prints one JSON value per
// line until standard input closes:
//   watch code option|command|fn|key [stopCode mods] | request
import AppKit

let arguments = Array(CommandLine.arguments.dropFirst())

func report(_ message: [String: Any]) {
  // Can't fail, because all values are texts or booleans.
  FileHandle.standardOutput.write(try! JSONSerialization.data(withJSONObject: message) + Data("\n".utf8))
}

func refused() -> Never {
  report(["type": "error", "code": "permission"])
  exit(2)
}

switch arguments.first {
case "request":
  _ = CGRequestListenEventAccess()
  exit(0)
case "watch" where arguments.count == 3 || arguments.count == 5:
  break
default:
  fail("call")
}
guard let code = Int64(arguments[1]), let key = TalkKey(code: code, kind: arguments[2]) else {
  fail("unknown-key", of: arguments[1])
}
var stop: StopKey?
if arguments.count == 5 {
  guard let code = Int64(arguments[3]) else { fail("number") }
  stop = StopKey(code: code, mods: arguments[4])
}

guard CGPreflightListenEventAccess() else { refused() }
let watch = KeyWatch(key: key, stop: stop)
guard watch.start() else { refused() }

// Standard input closes when the application ends, even if it crashes.
Thread.detachNewThread {
  while !FileHandle.standardInput.availableData.isEmpty {}
  exit(0)
}
report(["type": "ready"])
CFRunLoopRun()
