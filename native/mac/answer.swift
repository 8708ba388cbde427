import Foundation

/// Every program prints one JSON value; an `error` in it tells why nothing was done.
func finish(_ answer: [String: Any]) -> Never {
  // Only texts, whole numbers and flags ever get here.
  FileHandle.standardOutput.write(try! JSONSerialization.data(withJSONObject: answer))
  exit(answer["error"] == nil ? 0 : 1)
}

func fail(_ reason: String) -> Never {
  finish(["error": reason])
}
