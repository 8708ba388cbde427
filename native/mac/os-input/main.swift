// Controls the pointer and the keyboard, with one action per start:
//   move x y | click x y left|right|double | scroll x y deltaX deltaY | type | press key …
// The text to type comes from standard input, because other programs can read the arguments.
import AppKit

let arguments = Array(CommandLine.arguments.dropFirst())

func number(_ index: Int) -> Double {
  guard arguments.indices.contains(index), let value = Double(arguments[index]), value.isFinite else {
    fail("number")
  }
  return value
}

guard CGPreflightPostEventAccess() else {
  fail("accessibility")
}

func point() -> CGPoint {
  CGPoint(x: number(1), y: number(2))
}

switch arguments.first {
case "move":
  move(to: point())
case "click":
  click(at: point(), arguments.count > 3 ? arguments[3] : "left")
case "scroll":
  scroll(at: point(), x: number(3), y: number(4))
case "type":
  typeText(String(decoding: FileHandle.standardInput.readDataToEndOfFile(), as: UTF8.self))
case "press" where arguments.count > 1:
  press(Array(arguments.dropFirst()))
default:
  fail("call")
}
finish(["ok": true])
