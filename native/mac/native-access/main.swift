// Prints which macOS permissions the native programs have. The application itself may have more.
import AppKit

finish([
  "accessibility": AXIsProcessTrusted(),
  "input": CGPreflightPostEventAccess(),
  "keys": CGPreflightListenEventAccess(),
  "screen": CGPreflightScreenCaptureAccess(),
])
