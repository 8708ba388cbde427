import Foundation

/// Every program prints one JSON value; an `error` in it tells why nothing was done, by a code that the application has
/// the words for.
func finish(_ answer: [String: Any]) -> Never {
  // Only texts, whole numbers and flags ever get here.
  FileHandle.standardOutput.write(try! JSONSerialization.data(withJSONObject: answer))
  exit(answer["error"] == nil ? 0 : 1)
}

func fail(_ code: String, of subject: String? = nil) -> Never {
  var answer = ["error": code]
  answer["of"] = subject
  finish(answer)
}
