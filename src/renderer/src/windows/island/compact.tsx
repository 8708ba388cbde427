import type { IslandAgent } from '@shared/bolm-bridge';
import { IDLE_WIDTH, MOST_CATS, stackWidth } from '@shared/capsule/cat-stack';
import type { IslandState } from '@shared/ipc/kinds/island';
import { type CatMood, IslandCat, IslandKey, IslandPulse } from './pieces';
import type { Compact } from './view';

/** How many characters of a shortcut fit beside the mascot. */
const MOST_KEYS = 5;

const onNotch = ({ device }: IslandState): boolean => device === 'notch';

/** If there is content on only one side of the notch, moves it to where there is room. */
export function placeOnWing(state: IslandState, compact: Compact): Compact {
  const { wing } = state;
  if (!onNotch(state) || !wing || Boolean(compact.lead) === Boolean(compact.trail)) return compact;
  const content = compact.lead ?? compact.trail;
  if (wing.side === 'drop') return { drop: content, dropW: wing.width };
  if (wing.side === 'left') return { lead: content, leadW: wing.width };
  return { trail: content, trailW: wing.width };
}

export const idleCompact = (state: IslandState): Compact =>
  placeOnWing(state, { trail: <IslandCat calm={state.reduce} />, trailW: onNotch(state) ? IDLE_WIDTH : 24 });

/** Returns how many mascots fit in the closed island. */
function catsIn({ device, wing }: IslandState): number {
  if (device !== 'notch' || !wing) return MOST_CATS;
  return wing.side === 'drop' ? 1 : wing.cats;
}

export function agentsCompact(state: IslandState): Compact {
  const { agents, looks, reduce, wing } = state;
  if (agents.length === 0) return idleCompact(state);
  const shown = agents.slice(0, catsIn(state));
  const dropped = onNotch(state) && wing?.side === 'drop';
  const more = dropped ? 0 : agents.length - shown.length;
  const trail = (
    <span className="isl-stack">
      {shown.map(({ id, mood, line }) => (
        <IslandCat
          key={id}
          id={id}
          look={looks[id]}
          mood={mood}
          calm={reduce}
          jump={jumpOf({ id, mood })}
          deed={line}
        />
      ))}
      {more > 0 && <span className="isl-more">+{more}</span>}
    </span>
  );
  return placeOnWing(state, { trail, trailW: stackWidth(shown.length, more) });
}

export const jumpOf = ({ id, mood }: Pick<IslandAgent, 'id' | 'mood'>): string => `${id}${mood}`;

/** Returns the closed island's content for the agent that acts or asks, with the shortcut that stops it. */
export function agentCompact(state: IslandState, id: string, mood: CatMood): Compact {
  const { looks, reduce, settings } = state;
  // Leaves out long shortcuts, as on Windows: they would be cut off, and the open island shows them too.
  const stopLabel = (settings.stopLabel?.length ?? 0) > MOST_KEYS ? undefined : settings.stopLabel;
  const widths = onNotch(state) ? [46, 74] : [24, 58];
  return {
    lead: <IslandCat id={id} look={looks[id]} mood={mood} calm={reduce} />,
    leadW: widths[0],
    trail: (
      <>
        <IslandPulse tone="live" />
        {stopLabel && <IslandKey>{stopLabel}</IslandKey>}
      </>
    ),
    trailW: stopLabel ? widths[1] : widths[0],
  };
}
