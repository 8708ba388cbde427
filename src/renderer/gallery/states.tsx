/*
 * Renders a gallery page of hand-written samples: list rows, sidebar entries, notices, and the
 * empty, error and crash states. They are grouped in three `Section` blocks, and `say` gets the
 * German text first and the English text second wherever a text exists in both. The data is fixed
 * in the JSX, so nothing is loaded or saved. One switch is backed by React state; the callbacks of
 * the other samples are empty functions, and several buttons have no handler at all.
 */
import { Button } from 'bolm-ui/button';
import { CrashView } from 'bolm-ui/crash-view';
import { Disclosure } from 'bolm-ui/disclosure';
import { EmptyState } from 'bolm-ui/empty-state';
import { ErrorState } from 'bolm-ui/error-state';
import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Notice } from 'bolm-ui/notice';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { ProgressBar } from 'bolm-ui/progress-bar';
import { SidebarItem, SidebarSection, SidebarSkeleton } from 'bolm-ui/sidebar';
import { useState } from 'react';
import { say } from './say';
import { Line, Section } from './section';

/**
 * The samples are chosen so that neighbours differ in a few props. The three `ErrorState` samples
 * show this best: status 0 with a retry handler, status 503 with the same handler and `retrying`
 * set, and status 404 with its own `unavailableTitle` and no handler. Status 0 isn't an HTTP
 * status; the account code uses it for a request that got no response. The sidebar samples
 * likewise cover an unread entry with a count and an alert, the current entry, a plain unread one
 * and an overlong name.
 */
export function States() {
  // Belongs to the "Sound on messages" row alone. `setOn` is passed directly as `onChange`, so
  // whatever value the row reports becomes the next state; the row therefore has to report the new
  // value, not an event. It starts as true, which shows the switch turned on at first, and the
  // choice is lost when the page unmounts.
  const [on, setOn] = useState(true);
  // The notices come from one list of five tones, and each tone is also the React key, so a tone
  // must not be listed twice. `as const` gives `tone` the type of these five words instead of
  // `string`. The `action` expression yields a button for 'error' and `false` for the other four,
  // so one notice out of five has a button. To show a further tone, add it to the list.
  // `defaultOpen` lets the sample server response start unfolded.
  return (
    <>
      <Section title={say('Zeilen', 'Rows')}>
        <Heading
          level="page"
          intro={say(
            'Was andere von dir sehen und wie du dich anmeldest.',
            'What others see of you and how you sign in.',
          )}
          aside={<IconButton icon="more" label={say('Mehr', 'More')} />}
        >
          {say('Profil', 'Profile')}
        </Heading>
        <div className="gl-two">
          <Group look="card">
            <ListRow
              look="card"
              variant="switch"
              title={say('Ton bei Nachrichten', 'Sound on messages')}
              sub={say(
                'Auch wenn das Fenster im Hintergrund ist.',
                'Even while the window is in the background.',
              )}
              on={on}
              onChange={setOn}
            />
            <ListRow
              look="card"
              variant="item"
              lead={
                <span className="bw-lr-tile">
                  <Icon name="monitor" />
                </span>
              }
              title="Mac Studio"
              sub={say('Dieses Gerät · gerade aktiv', 'This device · active now')}
              end={<Button size="sm">{say('Abmelden', 'Sign out')}</Button>}
            />
            <ListRow
              look="card"
              variant="field"
              title={say('Sprache', 'Language')}
              end={
                <Button size="sm" iconEnd="sort">
                  Deutsch
                </Button>
              }
            />
            <ListRow
              look="card"
              variant="add"
              lead={<Icon name="plus" />}
              title={say('Passkey hinzufügen', 'Add passkey')}
            />
          </Group>
          <Group label={say('Agent', 'Agent')}>
            <ListRow variant="nav" lead={<Icon name="sparkle" />} title={say('KI', 'AI')} end="Zavi" />
            <ListRow
              variant="nav"
              lead={<Icon name="plug" />}
              title={say('Module', 'Modules')}
              end={say('1 Fehler', '1 error')}
              valueTone="err"
            />
            <ListRow
              variant="item"
              onClick={() => {}}
              lead={<Icon name="clock" />}
              title={say('Jeden Montag um 9', 'Every Monday at 9')}
              sub={say('Wochenbericht schreiben', 'Write the weekly report')}
              end={
                <IconButton size="sm" icon="more" label={say('Mehr zum Zeitplan', 'More for the schedule')} />
              }
            />
            <ListRow
              variant="item"
              off
              lead={<Icon name="clock" />}
              title={say('Pausiert', 'Paused')}
              sub={say('Antwortet nicht', 'Not responding')}
              subTone="err"
            />
            <ListRow
              variant="add"
              lead={<Icon name="plus" />}
              title={say('Zeitplan anlegen', 'Add schedule')}
            />
          </Group>
        </div>
      </Section>
      <Section title={say('Seitenleiste', 'Sidebar')}>
        <div className="gl-side">
          <SidebarSection title="Channels" addLabel={say('Channel anlegen', 'New channel')} onAdd={() => {}}>
            <SidebarItem
              icon="thread"
              label="Threads"
              unread
              count={3}
              alerts={1}
              alertsLabel={say('1 Fehler', '1 error')}
            />
            <SidebarItem icon="hash" label={say('allgemein', 'general')} current />
            <SidebarItem icon="hash" label="marketing" unread />
            <SidebarItem
              icon="hash"
              label={say('ein sehr langer Name für einen Channel', 'a very long name for a channel')}
            />
          </SidebarSection>
          <SidebarSkeleton />
        </div>
      </Section>
      <Section title={say('Zustände', 'States')}>
        <Line name="Notice" wide>
          {(['neutral', 'info', 'ok', 'warn', 'error'] as const).map((tone) => (
            <Notice
              key={tone}
              tone={tone}
              action={tone === 'error' && <Button size="sm">{say('Erneut', 'Retry')}</Button>}
            >
              {say('Dein Zugang läuft in drei Tagen ab.', 'Your access expires in three days.')}
            </Notice>
          ))}
          <Disclosure label={say('Antwort des Servers', 'Server response')} defaultOpen>
            <code className="bw-error-line">invalid_grant: token expired</code>
          </Disclosure>
          <ProgressBar value={0.6} label={say('Lädt hoch', 'Uploading')} />
        </Line>
        <div className="gl-two">
          <EmptyState
            size="section"
            icon="hash"
            title={say('Noch keine Nachrichten', 'No messages yet')}
            actions={<Button size="sm">{say('Agents einladen', 'Invite agents')}</Button>}
          >
            {say(
              'Schreib die erste, oder erwähne einen Agent mit @.',
              'Write the first one, or mention an agent with @.',
            )}
          </EmptyState>
          <ErrorState size="section" error={{ status: 0 }} onRetry={() => {}} />
          <ErrorState size="section" error={{ status: 503 }} onRetry={() => {}} retrying />
          <ErrorState
            size="section"
            error={{ status: 404 }}
            unavailableTitle={say('Organisation nicht verfügbar', 'Organization not available')}
          />
          <CrashView onRetry={() => {}} />
          <div className="gl-panel">
            <PanelFrame
              title={say('Mitglieder', 'Members')}
              onBack={() => {}}
              onClose={() => {}}
              foot={<Button wide>{say('Einladen', 'Invite')}</Button>}
            >
              <EmptyState kind="filtered" size="section" title={say('Keine Treffer', 'No results')} />
            </PanelFrame>
          </div>
        </div>
      </Section>
    </>
  );
}
