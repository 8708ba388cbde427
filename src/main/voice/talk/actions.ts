/*
 * Carries out what the person does with push-to-talk apart from speaking: clicking or dragging the
 * cat, using its menu, choosing an agent, pressing a button of an error. Each change of a setting
 * goes through `saveSettings`, which stores it first and then tells the listeners, the key
 * watcher, the island and the view, so they all read the new values from the shared `talk`.
 * Opening a conversation changes no setting; it picks the best known partner and hands over to the
 * main window.
 */
import type { TalkSettings } from '@shared/bolm-bridge';
import { clipboard, Menu } from 'electron';
import { t } from '../../texts/t';
import { revealBolmWindow } from '../../window/main-window';
import { openInMain } from '../../window/open-in-main';
import { openVoiceSettings } from '../microphone';
import { stopAnswer } from './answer';
import { catWindow, dragCat, dropCat, isCatHovered, picker } from './cat/window';
import { defaultPlace, TALK_AUTO } from './clean-settings';
import { pushIslandSettings } from './island-feed';
import { askAboutMicAgain, cancelPress, isBusy } from './press';
import { fixedTarget, talkAgents } from './recipients';
import { PLATFORM_KEYS, storeSettings, talk } from './state';
import { forgetUnsent, seenUnsent } from './unsent';
import { draw, idle } from './view';
import { grantKeys, startWatcher } from './watcher';

const listeners = new Set<(settings: TalkSettings) => void>();

/** Calls `callback` after every saved change. Returns the unsubscribe function. */
export function onTalkSettings(callback: (settings: TalkSettings) => void): () => void {
  listeners.add(callback);
  return () => void listeners.delete(callback);
}

export function saveSettings(patch: Partial<TalkSettings>): void {
  // The comparison of the keys below needs `storeSettings` to put a new object into
  // `talk.settings`; if it changed the old one in place, no difference would show.
  const before = talk.settings;
  storeSettings(patch);
  // Loops over a copy, so a listener can subscribe or unsubscribe during the call without
  // affecting this round.
  for (const listener of [...listeners]) listener(talk.settings);
  const { key, stopKey } = talk.settings;
  // Only a different key restarts the watcher; a new edge or target leaves it running.
  if (key !== before.key || stopKey !== before.stopKey) startWatcher();
  pushIslandSettings();
  draw();
}

/** Hides push-to-talk until the person speaks again. */
export function hideCat(): void {
  // The press and the answer end before the settings are saved, so the redraw at the end finds
  // nothing active. `stopAnswer` alone would not reset a view that is still listening.
  talk.errorsMuted = true;
  cancelPress();
  stopAnswer();
  idle();
  saveSettings({ place: 'off' });
}

/**
 * Switching on uses the platform's default place, 'corner' for win32 and 'notch' otherwise,
 * whatever the place was before.
 */
export function setCatVisible(on: boolean): void {
  if (on) {
    talk.errorsMuted = false;
    saveSettings({ place: defaultPlace(PLATFORM_KEYS) });
  } else hideCat();
}

/** Runs the action of a button that belongs to an error, at the cat or the island. */
export function runAction(id: string): void {
  // Unsent words come first: while there are some, 'mic' and 'keys' do nothing, and any id other
  // than 'copy' and 'retry' just discards the words.
  const unsent = seenUnsent();
  if (unsent) {
    forgetUnsent(unsent);
    if (id === 'copy') clipboard.writeText(unsent.words);
    idle();
    // Comes after `idle`, which could otherwise wipe the "thinking" view that the new attempt
    // shows.
    if (id === 'retry') unsent.retry();
    return;
  }
  if (id === 'mic') void openVoiceSettings();
  if (id === 'keys') void grantKeys();
  askAboutMicAgain();
  idle();
}

const conversationPartner = () => fixedTarget(talk.settings.target, talk.agents) ?? talk.lastTarget;

/** Opens the conversation with the chosen agent, or else with the last one that the person spoke to. */
export function openConversation(): void {
  // With the list open, the click only closes it, and no conversation opens.
  if (picker.close()) return;
  const agent = conversationPartner();
  // After a successful send, `lastTarget` is a fresh copy with `channelId` and `orgId`. `agent` is
  // that same object only if the settings fix no agent, so a fixed agent is opened by its id
  // instead.
  const last = talk.lastTarget;
  // The main page knows only the agents of the organisation that it shows.
  if (last?.channelId && agent === last && last.orgId !== talk.orgId)
    void openInMain('bolm:open-channel', last.channelId, last.orgId);
  else if (agent) void openInMain('bolm:deep-link', `zavi-bolm://dm/${encodeURIComponent(agent.id)}`);
  else if (talkAgents(talk.agents).some(({ guide }) => guide))
    void openInMain('bolm:deep-link', 'zavi-bolm://zavi');
  else revealBolmWindow();
}

export function clickCat(): void {
  if (talk.view.error) idle();
  openConversation();
}

/**
 * An id that is no longer among the agents closes the list but leaves the target as it was.
 */
export function pickTarget(id: string): void {
  const isKnown = id === TALK_AUTO || talkAgents(talk.agents).some((agent) => agent.id === id);
  picker.close();
  if (isKnown) saveSettings({ target: id });
}

/**
 * The drop is saved through the callback: once the pointer is released, `dragCat` passes the new
 * `edge` and `y` to `saveSettings`. 'end' itself stores nothing.
 */
export function moveCat(phase: 'start' | 'end'): void {
  if (phase === 'start') dragCat(saveSettings);
  else dropCat();
}

export function showCatMenu(): void {
  const window = catWindow();
  if (!window) return;
  const { edge } = talk.settings;
  const name = conversationPartner()?.name;
  const side = (to: 'left' | 'right') => ({
    label: t(`cat.menu.${to}`),
    type: 'radio' as const,
    checked: edge === to,
    click: () => saveSettings({ edge: to }),
  });
  // Built anew each time, because the labels, the marked edge and `enabled` keep the values they
  // had when the menu was built.
  Menu.buildFromTemplate([
    {
      label: t('cat.menu.pick'),
      enabled: !isBusy(),
      click: () => {
        // The person may have pressed the talk key while the menu was open.
        if (!isBusy()) picker.open(isCatHovered());
      },
    },
    {
      label: name ? t('cat.menu.openAgent', { name }) : t('cat.menu.openBolm'),
      click: openConversation,
    },
    { type: 'separator' },
    side('left'),
    side('right'),
    { type: 'separator' },
    { label: t('cat.menu.hide'), click: hideCat },
  ]).popup({ window });
}
