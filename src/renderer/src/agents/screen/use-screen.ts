/*
 * Ties a remote screen's connection, pointer and pictures to the life of a React view. The link's
 * callbacks turn tickets, messages and retries into new states, which go to a ref first and then
 * to React. Messages are sent through a ref to the current link, so `send` stays the same function
 * when the link changes. When the view unmounts or the agent changes, control is given back before
 * the link closes.
 */
import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import type { ScreenStatus } from '@/lib/records/screen';
import { getApi } from '@/store/state';
import { markScreenMissing } from '../open-screen';
import { streamWidth } from './geometry';
import { RemotePointer } from './pointer';
import { ScreenLink } from './screen-link';
import { hasScreenControl, type ScreenState, screenReducer, screenStateOf } from './screen-state';
import { usePictures } from './use-pictures';

/** The assumed width in pixels of the element that shows the screen, until the browser has laid it out. */
const USUAL_STAGE_WIDTH = 960;

/** Connects to an agent's screen as long as its view is mounted. */
export function useScreen(agentId: string, status: ScreenStatus, stage: RefObject<HTMLElement | null>) {
  const [state, setState] = useState(() => screenStateOf(status));
  const { frame, show, onDrawn } = usePictures();
  const latest = useRef(state);
  const link = useRef<ScreenLink>(undefined);
  const send = useCallback((message: object) => link.current?.send(message), []);
  const [pointer] = useState(() => new RemotePointer(send));

  useEffect(() => {
    const change = (next: ScreenState) => {
      // Keep the state in a ref as well, because the view may unmount before React renders the new state.
      latest.current = next;
      // Pointer state from a time with control must not carry over into one without control or
      // without an open connection.
      if (!hasScreenControl(next) || next.conn !== 'open') pointer.forget();
      setState(next);
    };
    const patch = (part: Partial<ScreenState>) => change({ ...latest.current, ...part });
    // Passed as a function, so the link can read the current sizes instead of those at mount.
    const width = () =>
      streamWidth(
        stage.current?.clientWidth || USUAL_STAGE_WIDTH,
        window.devicePixelRatio || 1,
        latest.current.width,
      );
    const connection = new ScreenLink(() => getApi()!.screenTicket(agentId), width, {
      onTicket: ({ can_control }) => patch({ canControl: can_control }),
      onMessage: (message) => change(screenReducer(latest.current, message)),
      onPicture: show,
      onRetry: () => patch({ conn: 'reconnecting' }),
      onGivenUp: (error, missing) => {
        if (missing) markScreenMissing();
        patch({ conn: 'closed', error });
      },
    });
    link.current = connection;
    const observer = new ResizeObserver(() => connection.resized());
    if (stage.current) observer.observe(stage.current);
    return () => {
      observer.disconnect();
      // Reads the ref, because `state` in this closure dates from the render that started the
      // effect. The button is let go first, then control is released, and both need the link that
      // is closed last.
      if (hasScreenControl(latest.current)) {
        pointer.letGo();
        connection.send({ type: 'release' });
      }
      pointer.forget();
      connection.close();
    };
  }, [agentId, pointer, show, stage]);

  const start = async () => {
    // An open link carries the request itself; otherwise it goes through the API.
    if (link.current?.isOpen) return send({ type: 'start' });
    try {
      await getApi()!.startScreen(agentId);
    } catch (failure) {
      const error = failure instanceof Error ? failure.message : String(failure);
      // The ref gets the same object as React, or the next `patch` would build on a state without
      // this error.
      setState((last) => {
        latest.current = { ...last, error };
        return latest.current;
      });
    }
  };
  const release = () => {
    pointer.letGo();
    send({ type: 'release' });
  };
  return { state, frame, onDrawn, send, pointer, start, release };
}
