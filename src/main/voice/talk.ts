import type { catMessages } from '@shared/ipc/kinds/cat';
import { islandEvents, prepareIsland } from 'computer-use/island';
import type { IpcMainEvent } from 'electron';
import { app, powerMonitor, screen } from 'electron';
import { handle, listen, listenToAll } from '../ipc/door';
import { kindOf } from '../ipc/windows';
import { runAtQuit } from '../quit/run-at-quit';
import {
  clickCat,
  hideCat,
  moveCat,
  openConversation,
  pickTarget,
  runAction,
  saveSettings,
  showCatMenu,
} from './talk/actions';
import { agentWrote, played, stopAnswer } from './talk/answer';
import { catReportsHits, catReportsReady } from './talk/cat/window';
import { pushIslandSettings } from './talk/island-feed';
import { allSent } from './talk/outbox';
import { cancelPress, hearEnd, hearLevel, hearSound } from './talk/press';
import { readAgents } from './talk/recipients';
import { forgetPerson } from './talk/service';
import { getTalkSettings, readPatch } from './talk/settings';
import { centreOnce, talk } from './talk/state';
import { forgetUnsent, seenUnsent } from './talk/unsent';
import { draw, idle } from './talk/view';
import { endWatcher, grantKeys, modeKnown, startWatcher } from './talk/watcher';

export { catDodge } from './talk/cat/window';

/** Quitting waits this long for spoken messages, because the service may take its time to choose the agent. */
const SENDING_MS = 15_000;

/** Starts push-to-talk: the person holds a key in any application, speaks to an agent, and hears its answer. */
export function initTalk(): void {
  centreOnce();
  listenToCatAndIsland();
  handle('bolm:talk-get', getTalkSettings);
  handle('bolm:talk-set', setSettings);
  handle('bolm:talk-grant-keys', grantKeys);
  islandEvents.on('talk-stop', () => {
    forgetUnsent(seenUnsent());
    stopAnswer();
  });
  islandEvents.on('talk-open', () => {
    stopAnswer();
    openConversation();
  });
  islandEvents.on('talk-action', runAction);
  listenToMainPage();
  powerMonitor.on('lock-screen', cancelPress);
  powerMonitor.on('suspend', cancelPress);
  screen.on('display-metrics-changed', draw);
  screen.on('display-added', draw);
  screen.on('display-removed', draw);
  app.on('will-quit', endWatcher);
  runAtQuit(allSent, SENDING_MS);
  prepareIsland();
  startWatcher();
}

/** Cancels what push-to-talk is doing after a sign-out, and removes everything that it knows about the person. */
export function clearTalk(): void {
  cancelPress();
  stopAnswer();
  forgetPerson();
  talk.agents = [];
  talk.orgId = undefined;
  talk.lastTarget = null;
  talk.unsent = [];
  pushIslandSettings();
  idle();
}

async function setSettings(sent: unknown) {
  const patch = readPatch(sent);
  if (patch.place === 'off') hideCat();
  else if (patch.place) talk.errorsMuted = false;
  saveSettings(patch);
  // A new talk key restarts the program that watches it. Until it runs, the page would report a missing permission.
  await modeKnown;
  return getTalkSettings();
}

function listenToCatAndIsland(): void {
  // The island's page records and plays while the cat isn't shown.
  const recorder = ({ sender }: IpcMainEvent) => {
    const kind = kindOf(sender);
    return kind === 'cat' || kind === 'island' ? kind : null;
  };
  listenToAll<keyof typeof catMessages>({
    'cat:ready': catReportsReady,
    'cat:hits': catReportsHits,
    'cat:click': clickCat,
    'cat:menu': showCatMenu,
    'cat:pick': pickTarget,
    'cat:action': runAction,
    'cat:drag': moveCat,
    'cat:level': (level, event) => hearLevel(recorder(event), level),
    'cat:pcm': (chunk, event) => hearSound(recorder(event), chunk),
    'cat:audio': (audio, event) => hearEnd(recorder(event), audio),
    'cat:played': played,
  });
}

function listenToMainPage(): void {
  listen('bolm:overlay-agents', (list) => {
    if (!Array.isArray(list)) return;
    talk.agents = readAgents(list);
    pushIslandSettings();
    draw();
  });
  listen('bolm:overlay-message', agentWrote);
  listen('bolm:overlay-context', (orgId) => {
    talk.orgId = orgId === null || /^[\w-]{1,80}$/.test(orgId ?? '') ? orgId : undefined;
  });
}
