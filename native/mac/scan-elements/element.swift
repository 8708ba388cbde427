import Foundation

struct Element {
  var label: String
  var role: String
  /// In screen points.
  var frame: CGRect

  var record: [String: Any] {
    [
      "label": label, "role": role,
      "x": Int(frame.minX.rounded()), "y": Int(frame.minY.rounded()),
      "width": Int(frame.width.rounded()), "height": Int(frame.height.rounded()),
    ]
  }
}
