import type { StageRect } from '@shared/ipc/kinds/stage';
import type { BrowserWindow } from 'electron';
import { dependencies } from '../../setup';
import { AGENTS, log } from './ask';

export function mainWindow(): BrowserWindow | null {
  const window = dependencies().host.getBolmWindow();
  return window?.isVisible() ? window : null;
}

/** Returns where an element of the main page is on the screen. `find` is a script that returns the element. */
async function bolmRect(find: string): Promise<StageRect | null> {
  const window = mainWindow();
  const found: StageRect | null | undefined = await window?.webContents.executeJavaScript(`(() => {
    const box = (${find})?.getBoundingClientRect();
    return box ? { x: box.x, y: box.y, w: box.width, h: box.height } : null;
  })()`);
  if (!window || !found) return null;
  const { x, y } = window.getContentBounds();
  const zoom = window.webContents.getZoomFactor() || 1;
  return {
    x: Math.round(x + found.x * zoom),
    y: Math.round(y + found.y * zoom),
    w: Math.round(found.w * zoom),
    h: Math.round(found.h * zoom),
  };
}

export const elementRect = (selector: string) =>
  bolmRect(`document.querySelector(${JSON.stringify(selector)})`);

const withText = (selector: string, matches: 'startsWith' | 'includes', text: string) =>
  bolmRect(
    `[...document.querySelectorAll(${JSON.stringify(selector)})]` +
      `.find((each) => each.textContent.trim().${matches}(${JSON.stringify(text)}))`,
  );

const rowRect = (name: string) => withText('[data-tour="agents"] button', 'startsWith', name);
const messageRect = (text: string) => withText('.msg', 'includes', text);

/** The places on the screen that the scenes use. */
export interface Spots {
  agents: StageRect;
  composer: StageRect;
  /** The area of the messages, where cards have room. */
  free: StageRect;
  taskRow: StageRect | null;
  failure: StageRect | null;
}

export async function spots(): Promise<Spots> {
  const content = mainWindow()?.getContentBounds() ?? { x: 300, y: 40, width: 900, height: 900 };
  const { x, y, width, height } = content;
  const agents = (await elementRect('[data-tour="agents"]')) ?? { x: x + 70, y: y + 140, w: 220, h: 260 };
  const composer = (await elementRect('[data-tour="composer"]')) ?? {
    x: x + 300,
    y: y + height - 140,
    w: width - 340,
    h: 110,
  };
  const left = agents.x + agents.w + 16;
  const free = {
    x: left,
    y: y + 110,
    w: x + width - 24 - left,
    h: Math.max(200, composer.y - y - 140),
  };
  const found = {
    agents,
    composer,
    free,
    taskRow: await rowRect(AGENTS.task.name),
    failure: await messageRect('antwortet nicht'),
  };
  log('spots', JSON.stringify(found));
  return found;
}
