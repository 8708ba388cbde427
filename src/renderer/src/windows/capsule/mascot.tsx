/*
 * Draws an agent's mascot in the given pose and size, and decides whether it may move. Guides get
 * the brand look, other agents one derived from their id, icon and color.
 */
import type { CapsuleRow } from '@shared/capsule/payload';
import { Critter } from 'bolm-ui/critter/critter';
import { agentLookOf, BRAND_LOOK } from 'bolm-ui/critter/look';
import type { CritterState } from 'bolm-ui/critter/poses';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';
import { useChangedRecently } from '../use-changed-recently';

export function Mascot({ row, pose, size }: { row: CapsuleRow; pose: CritterState; size: number }) {
  const { steps, step, ending, stopped } = row;
  // Joins the fields into one string, so that a change in any of them counts. Without a recent
  // change the mascot holds still, except in voice rows.
  const changed = useChangedRecently(`${steps} ${step.kind} ${ending} ${stopped}`);
  const still = !changed && !row.voice;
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
