import type { CapsuleRow } from '@shared/capsule/payload';
import { Critter } from 'bolm-ui/critter/critter';
import { agentLookOf, BRAND_LOOK } from 'bolm-ui/critter/look';
import type { CritterState } from 'bolm-ui/critter/poses';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';
import { useEffect, useState } from 'react';

const STIRRED_MS = 4000;

/** It moves when its agent does something: a capsule that only waits draws nothing. */
function useStirred(row: CapsuleRow): boolean {
  const [rested, setRested] = useState('');
  const deed = `${row.steps} ${row.step.kind} ${row.ending} ${row.stopped}`;
  useEffect(() => {
    const timer = setTimeout(() => setRested(deed), STIRRED_MS);
    return () => clearTimeout(timer);
  }, [deed]);
  return Boolean(row.voice) || rested !== deed;
}

export function Mascot({ row, pose, size }: { row: CapsuleRow; pose: CritterState; size: number }) {
  const still = !useStirred(row);
  const { ref, critterMotion } = useCritterMotion({ size, state: pose, still, windowMode: 'visible' });
  const { icon, avatarColor, guide } = row;
  const look = guide
    ? BRAND_LOOK
    : agentLookOf({ id: row.lookId ?? row.id, icon, avatar_color: avatarColor });
  return (
    <span ref={ref} className="ov-mascot" style={{ width: size, height: size }}>
      <Critter {...look} state={pose} size={size} motion={critterMotion} />
    </span>
  );
}
