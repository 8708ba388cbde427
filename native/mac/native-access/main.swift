// Prints which permissions these programs have. They may have fewer than the application.
import AppKit

finish([
  "accessibility": AXIsProcessTrusted(),
  "input": CGPreflightPostEventAccess(),
  "keys": CGPreflightListenEventAccess(),
  "screen": CGPreflightScreenCaptureAccess(),
])
