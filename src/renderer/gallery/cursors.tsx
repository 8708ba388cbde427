/*
 * Shows one agent pointer per action, each in its own field: `cursorStep` builds the cursor, and a
 * CursorLayer draws it with the same timestamp.
 */
import { Critter } from 'bolm-ui/critter/critter';
import { BRAND_LOOK, critterColors } from 'bolm-ui/critter/look';
import { CursorLayer } from 'bolm-ui/cursors/cursor-layer';
import { cursorStep } from 'bolm-ui/cursors/cursor-step';
import { say } from './say';
import { Line, Section } from './section';

/**
 * Serves both as the bounds given to `cursorStep` and as the CSS size of the box, so the two stay
 * equal.
 */
const FIELD = { width: 340, height: 132 };

export function Cursors() {
  const now = Date.now();
  const actions = ['move', 'click', 'double', 'right', 'type', 'idle'];
  return (
    <Section title={say('Zeiger der Agents', 'Agents’ pointers')}>
      <Line name="CursorLayer" wide>
        {actions.map((action, i) => {
          // The six actions read indexes 0 to 5; the cast tells the compiler that an entry exists
          // there.
          const color = critterColors[i] as string;
          // The last cursors are near an edge, where their name tags have to change sides.
          const [x, y] = i < 3 ? [40, 30] : [300, 110];
          // For i = 3 the point is (300, 110), which is 40 from the right edge and 22 from the
          // bottom. A falsy result leaves the layer empty.
          const cursor = cursorStep({ id: action, name: 'Nora', color, x, y, action }, FIELD, now);
          return (
            <div key={action} style={{ ...FIELD, position: 'relative' }}>
              <CursorLayer
                cursors={cursor ? [cursor] : []}
                now={now}
                nameOf={({ name }) => `${name}, ${action}`}
                avatarOf={(_, size) => (
                  <Critter {...BRAND_LOOK} size={size} state="working" motion="reduce" />
                )}
              />
            </div>
          );
        })}
      </Line>
    </Section>
  );
}
