/*
 * Draws a mascot in a given size and state, with the motion that `useCritterMotion` returns for
 * the element holding its `ref`. A null look and a look marked as `guide` both show the brand's
 * mascot; other looks go through `agentLookOf`.
 */
import type { CatLook, CatState } from '@shared/ipc/kinds/cat';
import { Critter } from 'bolm-ui/critter/critter';
import { agentLookOf, BRAND_LOOK } from 'bolm-ui/critter/look';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';

interface CatAvatarProps {
  /** Null shows the brand's mascot, for an agent that is chosen automatically. */
  look: CatLook | null;
  size: number;
  state: CatState['state'];
}

export function CatAvatar({ look, size, state }: CatAvatarProps) {
  const { ref, critterMotion } = useCritterMotion({ size, state, windowMode: 'visible' });
  return (
    <span ref={ref} style={{ flex: 'none', width: size, height: size }}>
      <Critter
        {...(look && !look.guide ? agentLookOf(look) : BRAND_LOOK)}
        state={state}
        size={size}
        motion={critterMotion}
      />
    </span>
  );
}
