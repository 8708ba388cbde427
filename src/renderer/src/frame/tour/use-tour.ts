import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isGeneralChannelName } from '@/lib/channel-names';
import { isWriting } from '@/lib/writing';
import { openChannel } from '@/store/conversations/channels';
import { openMainViewId } from '@/store/main-views';
import { counters, getBridge, getState, useStore } from '@/store/state';
import { onStartTour } from '@/ui/window-events';
import { resumeTourAfterReply } from './after-reply';
import { overlayOpen, type TourStep, usableTourSteps, visibleTourTarget } from './tour-steps';

/** Raise this number to show a changed tour also to people who have seen an older one. */
const VERSION = 2;
const START_DELAY_MS = 1600;
const RECENT_CHANNELS = 20;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const nextFrame = () => new Promise(requestAnimationFrame);

/**
 * Waits until nothing covers the page, for at most `times` checks. While the person is writing it waits without limit,
 * because the tour's card takes the keyboard, unless they `asked` for the tour.
 */
async function waitWhileBusy(
  interval: number,
  times: number,
  wanted: () => boolean,
  asked = () => false,
): Promise<void> {
  for (let checks = 0; wanted(); ) {
    if ((asked() || !isWriting()) && (!overlayOpen() || ++checks > times)) return;
    await pause(interval);
  }
}

/** Returns whether the onboarding is open or paused. It starts the tour itself when it ends. */
const inOnboarding = () => document.querySelector('.d1-ob,.d1-obrow') !== null;

const isWorkspaceOpen = () => {
  const { phase, loading, settingsOpen } = getState();
  return phase === 'ready' && !loading && settingsOpen === null;
};

function tourChannel(recent: string[]): string | undefined {
  const channels = getState().channels.filter((channel) => channel.kind === 'channel');
  const last = recent.find((id) => channels.some((channel) => channel.id === id));
  return last ?? (channels.find(({ name }) => isGeneralChannelName(name)) ?? channels[0])?.id;
}

function useRecentChannels() {
  const recent = useRef<string[]>([]);
  const active = useStore((state) => state.activeChannelId);
  useEffect(() => {
    if (!active) return;
    recent.current = [active, ...recent.current.filter((id) => id !== active)].slice(0, RECENT_CHANNELS);
  }, [active]);
  return recent;
}

interface Tour {
  /** The steps whose targets were visible when the tour began. */
  plan: TourStep[];
  index: number;
}

export function useTour() {
  const [tour, setTour] = useState<Tour | null>(null);
  const starting = useRef(false);
  const shownTo = useRef<string>(undefined);
  const recent = useRecentChannels();
  const loading = useStore((state) => state.loading);
  const userId = useStore((state) => state.profile?.user.id);

  /** Whether the person asked for the tour, perhaps while it was already waiting to start by itself. */
  const asked = useRef(false);
  const start = useEffectEvent(async (why?: 'asked') => {
    if (tour) return;
    if (why) asked.current = true;
    if (starting.current) return;
    starting.current = true;
    const { loadGeneration } = counters;
    try {
      const isSame = () => loadGeneration === counters.loadGeneration;
      await waitWhileBusy(100, 30, isSame, () => asked.current);
      if (overlayOpen() || !isWorkspaceOpen() || !isSame()) return;
      const state = getState();
      if (openMainViewId(state) !== null || state.activeChannelId === null) {
        const channel = tourChannel(recent.current);
        if (channel) openChannel(channel);
        await nextFrame();
        await nextFrame();
      }
      const plan = usableTourSteps();
      if (plan.length === 0) return;
      setTour({ plan, index: 0 });
      shownTo.current = userId;
    } finally {
      starting.current = false;
      asked.current = false;
    }
  });

  useEffect(() => {
    const ends = [
      onStartTour((why) => void start(why)),
      getBridge()?.tour.onStart(() => void start('asked')),
    ];
    return () => {
      for (const end of ends) end?.();
    };
  }, []);

  useEffect(() => {
    if (loading) setTour(null);
  }, [loading]);

  const considered = useRef<string>(undefined);
  useEffect(() => {
    const bridge = getBridge()?.tour;
    if (loading || !userId || considered.current === userId) return;
    considered.current = userId;
    if (resumeTourAfterReply() || !bridge) return;
    let wanted = true;
    const offer = async () => {
      const { seen, forced } = await bridge.get();
      if (!forced && (seen[userId]?.version ?? 0) >= VERSION) return;
      await pause(START_DELAY_MS);
      await waitWhileBusy(500, 120, () => wanted);
      // The person may have asked for the tour during the wait and already finished it.
      if (wanted && shownTo.current !== userId && !inOnboarding()) await start();
    };
    offer().catch(() => {});
    return () => {
      wanted = false;
    };
  }, [loading, userId]);

  const end = () => {
    setTour(null);
    if (userId)
      void getBridge()
        ?.tour.markSeen(userId, VERSION)
        .catch(() => {});
  };

  /** Moves to the next step in this direction whose target is still visible. Returns false if there is none. */
  const move = (by: 1 | -1): boolean => {
    if (!tour) return false;
    for (let index = tour.index + by; tour.plan[index]; index += by) {
      if (!visibleTourTarget(tour.plan[index]!)) continue;
      setTour({ ...tour, index });
      return true;
    }
    return false;
  };

  return { tour, move, end };
}
