/*
 * Keeps the id of the station shown beside the page, which `open` sets, and which `close`, Escape
 * or another panel clears. A station with a thread is tried as a thread first, and the id is set
 * only if that fails. The focus goes back to where it was when the id changes.
 */
import { isFocusFree } from 'bolm-ui/return-focus';
import { useEffect, useRef, useState } from 'react';
import type { BoardStation } from '@/lib/records/board';
import type { Channel } from '@/lib/records/messages';
import { openThreadById } from '@/store/conversations/threads';
import { closePanel, currentPanel } from '@/store/panels';
import { leaveColumnForm } from '@/store/place/column-form';
import { useStore } from '@/store/state';
import { isFreeEscape } from '@/ui/free-escape';
import { stationOpenKind } from './stations';

/** Holds the station that is open beside the page. There is room for one panel, so any other panel replaces it. */
export function useStation() {
  const [openId, setOpenId] = useState<string | null>(null);
  const hasPanel = useStore((state) => currentPanel(state) !== null || state.agentCol !== null);
  const opener = useRef<HTMLElement | null>(null);
  // Counts the calls of `open`, so that one that waited can see it is outdated: if a second call
  // makes this 2, the first still holds 1 and stops.
  const presses = useRef(0);

  const open = async (station: BoardStation, channel: Channel | undefined) => {
    const press = ++presses.current;
    const { id, channel_id, thread_root_id } = station;
    opener.current = document.activeElement as HTMLElement;
    if (thread_root_id && stationOpenKind(station, channel) === 'thread') {
      setOpenId(null);
      const result = await openThreadById(channel_id, thread_root_id, { push: false });
      // In the meantime, the person may have opened another station or left the page.
      if (result === 'ok' || press !== presses.current) return;
    }
    leaveColumnForm(() => {
      closePanel();
      setOpenId(id);
    });
  };
  const close = () => setOpenId(null);

  // Leaving the page also raises the count, which stops an `open` that is still waiting.
  useEffect(() => () => void presses.current++, []);
  useEffect(() => {
    if (hasPanel) setOpenId(null);
  }, [hasPanel]);
  useEffect(() => {
    if (openId === null) return;
    const hear = (event: KeyboardEvent) => {
      if (!isFreeEscape(event)) return;
      event.preventDefault();
      setOpenId(null);
    };
    window.addEventListener('keydown', hear);
    return () => {
      window.removeEventListener('keydown', hear);
      // Focus that the person has already placed elsewhere is left alone.
      if (isFocusFree()) opener.current?.focus();
    };
  }, [openId]);
  return { openId, open, close };
}
