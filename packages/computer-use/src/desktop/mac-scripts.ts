/** Scripts for `osascript`, the script runner of macOS. */

/**
 * Reads no window titles, which would need the permission to record the screen. The option 17 selects the windows on
 * the screen, without the desktop.
 */
export const SNAPSHOT_SCRIPT = `
ObjC.import('AppKit');
ObjC.import('CoreGraphics');
function run() {
  const bundles = {};
  const bundleOf = (app) => (app.isNil() ? null : ObjC.unwrap(app.bundleIdentifier) || null);
  const bundleOfPid = (pid) => {
    if (!(pid in bundles)) bundles[pid] = bundleOf($.NSRunningApplication.runningApplicationWithProcessIdentifier(pid));
    return bundles[pid];
  };
  const infos = ObjC.deepUnwrap(ObjC.castRefToObject($.CGWindowListCopyWindowInfo(17, 0)));
  const windows = infos.map((info) => {
    const bounds = info.kCGWindowBounds || {};
    return {
      id: info.kCGWindowNumber,
      pid: info.kCGWindowOwnerPID,
      name: info.kCGWindowOwnerName || null,
      bundle: bundleOfPid(info.kCGWindowOwnerPID),
      layer: info.kCGWindowLayer || 0,
      alpha: info.kCGWindowAlpha,
      x: bounds.X || 0,
      y: bounds.Y || 0,
      width: bounds.Width || 0,
      height: bounds.Height || 0,
    };
  });
  const app = $.NSWorkspace.sharedWorkspace.frontmostApplication;
  const front = app.isNil()
    ? null
    : { pid: app.processIdentifier, name: ObjC.unwrap(app.localizedName) || null, bundle: bundleOf(app) };
  return JSON.stringify({ front, windows });
}`;

/** System Events reserves words such as `start` and `title`, so they can't be variables here. */
export const WINDOWS_SCRIPT = `
set found to ""
tell application "System Events"
  repeat with proc in (every process whose background only is false)
    try
      set lineStart to ((unix id of proc) as text) & "||" & (name of proc) & "||"
      repeat with win in (every window of proc)
        set windowName to name of win
        if windowName is missing value then set windowName to ""
        set found to found & lineStart & windowName & linefeed
      end repeat
    end try
  end repeat
end tell
return found`;

export const FRONT_APP_SCRIPT =
  'tell application "System Events" to get name of first process whose frontmost is true';

export const FRONT_TITLE_SCRIPT =
  'tell application "System Events" to get name of front window of (first process whose frontmost is true)';

export const focusScript = (pid: number): string =>
  `tell application "System Events" to set frontmost of (first process whose unix id is ${pid}) to true`;

/** The result of `activateScript` if the app isn't running. */
export const NOT_RUNNING = 'not running';

/**
 * Brings an app to the front only if it is running; "tell application" would launch it. Returns its bundle identifier,
 * because the app may have another name in the person's language.
 */
export const activateScript = (app: string): string => `
if application ${literal(app)} is running then
  activate application ${literal(app)}
  return "id " & (id of application ${literal(app)})
else
  return "${NOT_RUNNING}"
end if`;

/** Quotes a text, so that it can't add code to a script. */
const literal = (text: string): string => `"${text.replace(/[\\"]/g, '\\$&')}"`;
