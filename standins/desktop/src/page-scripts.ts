import { readFileSync } from 'node:fs';
import type { Electron } from './face';
import { installDragZones, type WindowFrame } from './page-drag-zones';
import { installPageSide, type PageSetup, type PageState } from './page-side';
import { installWebviews } from './page-webview';
import { electronVersions } from './program';
import { machine } from './settings';
import { makeWire } from './wire';

/** Under this name a page reaches the application process. */
export const binding = '__desktopStandin';
/** Begins the questions that a page asks through `prompt`, because it must wait for their answer. */
export const prefix = 'desktop-standin:';

// Compiled functions may call a name helper that pages don't have, those of tests too.
const nameHelper = `Object.defineProperty(globalThis, '__name', { value: (value) => value, configurable: true });`;

/** What runs in a page before its own scripts: the host's side, then the application's bridge. */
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
