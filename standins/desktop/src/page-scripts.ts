import { readFileSync } from 'node:fs';
import type { Electron } from './face';
import { installDragZones, type WindowFrame } from './page-drag-zones';
import { installPageSide, type PageSetup, type PageState } from './page-side';
import { installWebviews } from './page-webview';
import { electronVersions } from './program';
import { machine } from './settings';
import { makeWire } from './wire';

/** The name of the global function that sends messages from a page to the application process. */
export const binding = '__desktopStandin';
/** Marks a `prompt` of a page as a synchronous request to the application process. */
export const prefix = 'desktop-standin:';

// Compiled functions, including those in tests, may call the compiler's helper `__name`, which pages don't have.
const nameHelper = `Object.defineProperty(globalThis, '__name', { value: (value) => value, configurable: true });`;

/** Returns the scripts that run before a page's own: the stand-in's part, then the application's bridge script. */
export function pageScripts(
  preferences: Electron.WebPreferences,
  state: PageState,
  frame: WindowFrame | null,
): [string, string] {
  const { preload, additionalArguments = [], webviewTag } = preferences;
  const setup: PageSetup = {
    binding,
    prefix,
    state,
    reportsPlace: machine.display === 'window',
    frame,
    process: {
      platform: process.platform,
      arch: process.arch,
      argv: [process.execPath, '--type=renderer', ...additionalArguments],
      env: Object.fromEntries(
        Object.entries(process.env).filter(([name]) => /^(ZAVI_|BOLM_|NODE_ENV$)/.test(name)),
      ) as Record<string, string>,
      versions: electronVersions,
    },
  };
  const webviews = webviewTag ? `${installWebviews}` : 'null';
  const host = `${nameHelper}(${installPageSide})(${makeWire}, ${JSON.stringify(setup)}, ${webviews}, ${installDragZones});`;
  if (!preload) return [host, ''];
  const source = readFileSync(preload, 'utf8');
  const bridge = `if (window === window.top) window[Symbol.for('desktop-standin')].runBridge(function (require, module, exports, process, global) {${source}\n});`;
  return [host, bridge];
}
