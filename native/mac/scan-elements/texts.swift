import Foundation
import Vision

/// The texts that stand in this part of the screen; none without the right to record it.
func readTexts(in area: CGRect) -> [Element] {
  guard let picture = capture(area) else { return [] }
  defer { try? FileManager.default.removeItem(at: picture) }
  let request = VNRecognizeTextRequest()
  request.recognitionLanguages = ["de-DE", "en-US"]
  // Labels are often no words of a language.
  request.usesLanguageCorrection = false
  guard (try? VNImageRequestHandler(url: picture).perform([request])) != nil else { return [] }
  return (request.results ?? []).compactMap { found in
    guard let text = found.topCandidates(1).first, text.confidence >= 0.4 else { return nil }
    // Its place counts from the lower left corner, as a part of the picture.
    let box = found.boundingBox
    let frame = CGRect(
      x: area.minX + box.minX * area.width, y: area.minY + (1 - box.maxY) * area.height,
      width: box.width * area.width, height: box.height * area.height)
    return Element(label: text.string, role: "Text", frame: frame)
  }
}

/// The system's own program does it alike on every version.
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
