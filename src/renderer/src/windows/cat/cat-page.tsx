/*
 * Shows the cat's dock from the states that arrive over the bridge, and sends presses, picks,
 * pointer gestures and clickable areas back over it. Nothing is drawn until the first state has
 * come. The page keeps no copy of single values: each state replaces the last one, and texts,
 * buttons and the list are derived from it while rendering.
 */
import type { CatBridge, CatLook, CatState } from '@shared/ipc/kinds/cat';
import { CatDock, catDockAreas } from 'bolm-ui/cat-dock/cat-dock';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useTalkPlayer } from '@/lib/audio/use-talk-player';
import { useTalkRecorder } from '@/lib/audio/use-talk-recorder';
import { CatAvatar } from './cat-avatar';
import './cat-page.css';
import { useTabPointer } from './use-tab-pointer';

const ROW_AVATAR = 26;

/** The cat at the screen's edge, which shows push-to-talk. */
export function CatPage({ bridge }: { bridge: CatBridge }) {
  // These effects must run before `ready` is called, because the page may be asked to record right after that.
  useTalkRecorder(bridge);
  useTalkPlayer(bridge);
  const [state, setState] = useState<CatState | null>(null);
  useEffect(() => {
    // Subscribes before calling `ready`, so that a state sent in reply finds its listener.
    const unsubscribe = bridge.onState(setState);
    bridge.ready();
    return unsubscribe;
  }, [bridge]);
  const pointer = useTabPointer(bridge);
  const dock = useRef<HTMLDivElement>(null);
  useHits(bridge, dock);
  // Must stay below the hooks, because React needs the same hooks in the same order in every
  // render.
  if (!state) return null;

  const { picker, error, edge, hovered, label, hint, to, level = 0 } = state;
  const pose = state.state;
  // The cat itself follows the state's pose, while the mascots in the list of choices pass `live`
  // as false and stay idle.
  const avatar = (look: CatLook | null, size: number, live: boolean) => (
    <CatAvatar look={look} size={size} state={live ? pose : 'idle'} />
  );
  return (
    <div className="cat-page" {...pointer}>
      <CatDock
        ref={dock}
        state={pose}
        edge={edge}
        hovered={hovered}
        level={level}
        label={label}
        hint={hint}
        to={to}
        text={textOf(state)}
        actions={error?.actions.map(({ id, label }) => ({ label, onPress: () => bridge.action(id) }))}
        close={error?.close ? { label: error.close, onPress: () => bridge.action('close') } : undefined}
        avatar={(size) => avatar(state.target, size, true)}
        list={
          picker
            ? {
                title: picker.title,
                choices: picker.items.map(({ look, ...item }) => ({
                  ...item,
                  avatar: avatar(look, ROW_AVATAR, false),
                })),
                onPick: bridge.pick,
              }
            : undefined
        }
      />
    </div>
  );
}

/**
 * An error's text comes first. While listening, the text replaces the status unless it is blank or
 * just “…”: “Open” is shown as it is, but “…” gives the status.
 */
function textOf({ state, error, text, status }: CatState): string | undefined {
  if (error) return error.text;
  return state === 'listening' && text?.trim() && text !== '…' ? text : status;
}

/** Reports the clickable areas to the application process after every render, resize and animation. */
function useHits(bridge: CatBridge, dock: RefObject<HTMLDivElement | null>): void {
  const report = useRef(() => {});
  // Replaced in every render, so that the listeners below, which are registered once, still use
  // the current bridge.
  report.current = () => {
    // The ref is empty before the first state is drawn, and then nothing is reported.
    if (dock.current) bridge.hits(catDockAreas(dock.current));
  };
  useEffect(() => report.current());
  useEffect(() => {
    const reportNow = () => report.current();
    // Transitions and animations can move the areas without a render. Their end events bubble, so
    // listening on the window covers the elements inside the dock.
    const events = ['resize', 'transitionend', 'animationend'] as const;
    for (const event of events) window.addEventListener(event, reportNow);
    return () => {
      for (const event of events) window.removeEventListener(event, reportNow);
    };
  }, []);
}
