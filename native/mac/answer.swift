import Foundation

/// Prints the program's result as a single JSON value and exits. Its `error`, if any, is a code for which the
/// application has a message.
func finish(_ answer: [String: Any]) -> Never {
  // Can't fail, because all values are texts, integers or booleans.
  FileHandle.standardOutput.write(try! JSONSerialization.data(withJSONObject: answer))
  exit(answer["error"] == nil ? 0 : 1)
}

func fail(_ code: String, of subject: String? = nil) -> Never {
  var answer = ["error": code]
  answer["of"] = subject
  finish(answer)
}
