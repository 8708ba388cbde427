/*
 * Shows the dock in a series of fixed states side by side, so that they can be compared without a
 * microphone or a connection. Each entry lists only what differs from the defaults in the markup,
 * and its buttons do nothing.
 */
import { CatDock, type CatDockProps } from 'bolm-ui/cat-dock/cat-dock';
import { Critter } from 'bolm-ui/critter/critter';
import { BRAND_LOOK } from 'bolm-ui/critter/look';
import { say } from './say';
import { Line, Section } from './section';

export function CatDocks() {
  const to = say('an den passenden Agent', 'to the best-fitting agent');
  // `state` is required because the avatar reads it too; all other props may be left out.
  const states: (Partial<CatDockProps> & Pick<CatDockProps, 'state'>)[] = [
    { state: 'idle' },
    { state: 'idle', hovered: true },
    { state: 'listening', level: 0.5, text: say('Was ist heute noch offen?', 'What is still open today?') },
    { state: 'thinking', text: say('Denkt nach …', 'Thinking …') },
    { state: 'talking', text: say('Antwortet …', 'Answering …'), edge: 'left' },
    {
      state: 'error',
      text: say('Keine Verbindung', 'No connection'),
      actions: [{ label: say('Erneut versuchen', 'Retry'), onPress() {} }],
    },
    {
      state: 'error',
      text: say(
        'Keine Verbindung\n„Was ist heute noch offen, und wer kümmert sich darum?“',
        'No connection\n“What is still open today, and who takes care of it?”',
      ),
      actions: [
        { label: say('Kopieren', 'Copy'), onPress() {} },
        { label: say('Erneut', 'Retry'), onPress() {} },
      ],
      close: { label: say('Verwerfen', 'Discard'), onPress() {} },
    },
  ];
  // The entry is spread last so that it wins over the defaults: the listening dock gets level 0.5
  // instead of 0, and the talking one sits on the left edge. The index serves as key because
  // `idle` and `error` occur twice, and the list never changes its order.
  return (
    <Section title={say('Am Bildschirmrand', 'At the screen’s edge')}>
      <Line name="CatDock" wide>
        {states.map((state, i) => (
          <div key={i} style={{ width: 340, height: 132 }}>
            <CatDock
              edge="right"
              hovered={false}
              level={0}
              label={say('Mit Zavi sprechen', 'Talk to Zavi')}
              hint={say('⌥ halten und sprechen', 'Hold ⌥ and talk')}
              to={to}
              avatar={(size) => <Critter {...BRAND_LOOK} size={size} state={state.state} />}
              {...state}
            />
          </div>
        ))}
      </Line>
    </Section>
  );
}
