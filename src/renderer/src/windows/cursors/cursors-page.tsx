import type { CursorsBridge } from '@shared/ipc/kinds/cursors';
import { Critter } from 'bolm-ui/critter/critter';
import { CursorLayer } from 'bolm-ui/cursors/cursor-layer';
import './cursors-page.css';
import { useCursors } from './use-cursors';

/** What an agent does, said after its name: German, then English. */
const ACTIONS: Record<string, readonly [string, string]> = {
  move: ['bewegt den Zeiger', 'is moving the pointer'],
  click: ['klickt', 'is clicking'],
  double: ['doppelklickt', 'is double-clicking'],
  right: ['klickt mit rechts', 'is right-clicking'],
  scroll: ['scrollt', 'is scrolling'],
  type: ['tippt', 'is typing'],
  idle: ['wartet', 'is waiting'],
};

export function CursorsPage({ bridge }: { bridge: CursorsBridge }) {
  const { drawn, lang, now } = useCursors(bridge);
  return (
    <CursorLayer
      className="il-cursors"
      cursors={drawn.map(({ cursor }) => cursor)}
      now={now}
      nameOf={({ name, action }) => `${name} ${ACTIONS[action]?.[lang === 'en' ? 1 : 0] ?? ''}`.trim()}
      avatarOf={({ id }, size) => {
        const look = drawn.find(({ cursor }) => cursor.id === id)?.look;
        return look && <Critter {...look} state="working" size={size} />;
      }}
    />
  );
}
