import Foundation
import Vision

/// Recognises the texts in a part of the screen. Returns none without the permission to record the screen.
func readTexts(in area: CGRect) -> [Element] {
  guard let picture = capture(area) else { return [] }
  defer { try? FileManager.default.removeItem(at: picture) }
  let request = VNRecognizeTextRequest()
  request.recognitionLanguages = ["de-DE", "en-US"]
  // Labels often aren't words of any language.
  request.usesLanguageCorrection = false
  guard (try? VNImageRequestHandler(url: picture).perform([request])) != nil else { return [] }
  return (request.results ?? []).compactMap { found in
    guard let text = found.topCandidates(1).first, text.confidence >= 0.4 else { return nil }
    // The bounding box is measured from the lower left corner, in fractions of the picture's size.
    let box = found.boundingBox
    let frame = CGRect(
      x: area.minX + box.minX * area.width, y: area.minY + (1 - box.maxY) * area.height,
      width: box.width * area.width, height: box.height * area.height)
    return Element(label: text.string, role: "Text", frame: frame)
  }
}

/// Takes a picture of the screen with the system's own program, which works the same on every version of macOS.
private func capture(_ area: CGRect) -> URL? {
  let file = FileManager.default.temporaryDirectory.appendingPathComponent("\(UUID().uuidString).png")
  let program = Process()
  program.executableURL = URL(fileURLWithPath: "/usr/sbin/screencapture")
  let place = [area.minX, area.minY, area.width, area.height].map { String(Int($0.rounded())) }
  program.arguments = ["-x", "-R", place.joined(separator: ","), file.path]
  guard (try? program.run()) != nil else { return nil }
  program.waitUntilExit()
  return FileManager.default.fileExists(atPath: file.path) ? file : nil
}
