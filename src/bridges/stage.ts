/*
 * Exposes `bolmOnscreen` to the page, which receives commands through it and reports its replies,
 * layout and hidden agents.
 */
import type { OnscreenBridge } from '@shared/ipc/kinds/stage';
import { contextBridge } from 'electron';
import { subscribe, tell } from './calls';

const MOST_HIDDEN = 20;

const bridge: OnscreenBridge = {
  ready: () => tell('onscreen:ready')(),
  onCommand: subscribe('onscreen:command'),
  onAround: subscribe('onscreen:around'),
  onClear: subscribe('onscreen:clear'),
  onHideAll: subscribe('onscreen:hide-all'),
  onDodge: subscribe('onscreen:dodge'),
  reply: tell('onscreen:reply'),
  layout: tell('onscreen:layout'),
  drag: (on) => tell('onscreen:drag')(on === true),
  // Sends at most the first 20 ids, each as text, and an empty list if the value isn't an array.
  hidden: (agentIds) =>
    tell('onscreen:hidden')(Array.isArray(agentIds) ? agentIds.slice(0, MOST_HIDDEN).map(String) : []),
};

contextBridge.exposeInMainWorld('bolmOnscreen', bridge);
