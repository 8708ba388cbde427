/*
 * Draws the agents of a call: the speaker large and in the middle and, in a group, the others
 * small at the sides, with a count of those that don't fit. `CallCats` divides the agents,
 * `OtherCats` draws the small ones, and `SwayingCat` draws the speaker and feeds the loudness to
 * the styles.
 */
import type { CritterState } from 'bolm-ui/critter/poses';
import { type CSSProperties, useEffect, useRef } from 'react';
import { AgentAvatar } from '@/ui/agent-avatar';
import { callCatMood } from '../call-status';
import type { CallView, CallViewAgent } from '../call-view';

const SIZES = { single: 160, speaker: 120, other: 56 };
/**
 * Counts for each side, so a group shows at most five cats, including the speaker.
 */
const MOST_BESIDE = 2;

/** A cat that sways with the voice. The loudness bypasses React, because it changes many times a second. */
function SwayingCat({
  id,
  mood,
  size,
  view,
}: {
  id: string;
  mood: CritterState;
  size: number;
  view: CallView;
}) {
  const { onLevel } = view;
  const cat = useRef<HTMLDivElement>(null);
  const speaks = view.phase === 'speaking';
  useEffect(() => {
    // React leaves this variable alone when it renders again, because the `style` below doesn't
    // mention it.
    const sway = (level: number) => cat.current?.style.setProperty('--level', level.toFixed(3));
    // Without this reset, the cat would keep the last level after the speech has ended.
    if (!speaks) return sway(0);
    return onLevel(sway);
  }, [speaks, onLevel]);
  return (
    <div ref={cat} className="call-sway" style={{ minHeight: size } as CSSProperties}>
      <AgentAvatar agentId={id} size={size} mood={mood} state={mood} windowMode="visible" />
    </div>
  );
}

function OtherCats({ agents, view }: { agents: readonly CallViewAgent[]; view: CallView }) {
  return agents.map((agent) => {
    const mood = callCatMood(view, agent, false);
    return (
      <figure key={agent.id} className="call-cat">
        <AgentAvatar agentId={agent.id} size={SIZES.other} mood={mood} state={mood} windowMode="visible" />
        <figcaption>{agent.name}</figcaption>
      </figure>
    );
  });
}

/** Shows the agents of a call, with the speaker in the middle. */
export function CallCats({ view, speaker }: { view: CallView; speaker: CallViewAgent | undefined }) {
  // The empty box keeps the height of a single cat, so the layout doesn't collapse.
  if (!speaker) return <div className="call-cats" style={{ minHeight: SIZES.single }} />;
  const mood = callCatMood(view, speaker, true);
  if (!view.group) {
    return (
      <div className="call-cats">
        <SwayingCat id={speaker.id} mood={mood} size={SIZES.single} view={view} />
      </div>
    );
  }
  // Compares objects, not ids: `speaker` must come from `view.agents`, or it would appear twice.
  const others = view.agents.filter((agent) => agent !== speaker);
  // The left side gets the larger half. Three others give 2 on the left and 1 on the right, and
  // `more` is -1, which shows nothing. Seven give 2 and 2, and `more` is 7 - 2 - 2 = 3.
  const left = Math.min(MOST_BESIDE, Math.ceil(others.length / 2));
  const more = others.length - left - MOST_BESIDE;
  return (
    <div className="call-cats" data-group>
      <div className="call-beside">
        <OtherCats agents={others.slice(0, left)} view={view} />
      </div>
      <figure className="call-cat" data-speaker>
        <SwayingCat id={speaker.id} mood={mood} size={SIZES.speaker} view={view} />
        <figcaption>{speaker.name}</figcaption>
      </figure>
      <div className="call-beside">
        <OtherCats agents={others.slice(left, left + MOST_BESIDE)} view={view} />
        {more > 0 && <span className="call-more">+{more}</span>}
      </div>
    </div>
  );
}
