// What the system allows these programs: it may be less than it allows the application.
import AppKit

finish([
  "accessibility": AXIsProcessTrusted(),
  "input": CGPreflightPostEventAccess(),
  "keys": CGPreflightListenEventAccess(),
  "screen": CGPreflightScreenCaptureAccess(),
])
