/*
 * Renders samples of the kit's controls in four sections: buttons, choice controls, text inputs,
 * and small marks such as badges, avatars and icons. Most samples are fixed props that show one
 * variant or state each, while five state values keep the interactive ones responsive. Some of
 * these values drive several samples at once, so operating one control can visibly move its
 * neighbours. Labels go through `say` at render time, which means the strings are chosen anew on
 * each render rather than stored. Nothing entered here leaves the component.
 */
import { Avatar, AvatarStack } from 'bolm-ui/avatar';
import { CountBadge, StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Checkbox } from 'bolm-ui/checkbox';
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ICON_NAMES } from 'bolm-ui/icon-names';
import { Kbd } from 'bolm-ui/kbd';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { SearchField } from 'bolm-ui/search-field';
import { Segmented } from 'bolm-ui/segmented';
import { Select } from 'bolm-ui/select';
import { Spinner } from 'bolm-ui/spinner';
import { Switch } from 'bolm-ui/switch';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { say } from './say';
import { Line, Section } from './section';

/**
 * Takes no props and owns the state of its samples, so it can be placed anywhere the kit's
 * components work. `Gallery` keys its tree by language, so switching language mounts this
 * component afresh and the five values below return to their starting values. A sample that should
 * survive that switch would need its state above the keyed element.
 */
export function Controls() {
  // Shared by both Segmented samples, so their options must use the same three values even though
  // the labels differ. Choosing "Archive" in the tabs stores 'month', and the range control above
  // then shows "Month". The start value 'week' therefore also selects "Done", the tab with n = 12.
  // A new option needs its value added to this union, and to both lists if the two are to keep
  // showing a selection together.
  const [mode, setMode] = useState<'day' | 'week' | 'month'>('week');
  // Drives the first Switch, its mirror and the first Checkbox. The mirror shows `!on` and must
  // negate again on the way back: with on = true it shows off, turning it on reports next = true,
  // and setOn(false) makes the mirror on and the first switch off. Passing `setOn` directly would
  // store true again and the mirror would not move. The "mixed" Checkbox also writes to this value
  // but has a fixed `checked`, so it can change the others while its own display stays mixed.
  const [on, setOn] = useState(true);
  // Holds the text of the SearchField, which is controlled: without `setFind` storing each change,
  // the value passed back would stay empty. No list is filtered by it. The other text inputs keep
  // no state here; those with content get it through `defaultValue`, which sets only the starting
  // text.
  const [find, setFind] = useState('');
  // Both ChoiceRows compare against this one value, so exactly one is on at a time; clicking the
  // selected row stores the same value and changes nothing. The value is separate from the logo
  // id: the row for 'own' draws the "codex" logo. The surrounding element carries
  // role="radiogroup" and a label, so that assistive technology announces the rows as one named
  // group.
  const [runtime, setRuntime] = useState<'zavi' | 'own'>('zavi');
  // Selected entry of the Select. The union has to match the option values, since `setRole` is
  // passed directly as the change handler. "Admin" is a plain string because the word is the same
  // in both languages, while the other label and both sub texts go through `say`.
  const [role, setRole] = useState<'admin' | 'member'>('member');
  // The fragment returns the sections as siblings, without an extra wrapper element in the page.
  // The icon grid is built from ICON_NAMES, so a name added to that list appears here with no
  // edit; each name is also the React key and the hover title, which requires the names to be
  // unique. The stacked avatars use their initials as keys, so those must differ too.
  return (
    <>
      <Section title={say('Knöpfe', 'Buttons')}>
        <Line name="Button">
          <Button variant="primary">{say('Speichern', 'Save')}</Button>
          <Button>{say('Abbrechen', 'Cancel')}</Button>
          <Button variant="soft" icon="plus">
            {say('Hinzufügen', 'Add')}
          </Button>
          <Button variant="ghost">{say('Später', 'Later')}</Button>
          <Button variant="danger" icon="trash">
            {say('Löschen', 'Delete')}
          </Button>
        </Line>
        <Line name="loading, disabled">
          <Button variant="primary" loading>
            {say('Speichert', 'Saving')}
          </Button>
          <Button loading>{say('Prüft', 'Checking')}</Button>
          <Button variant="primary" disabled>
            {say('Speichern', 'Save')}
          </Button>
          <Button disabled>{say('Abbrechen', 'Cancel')}</Button>
        </Line>
        <Line name="size">
          <Button size="sm" icon="refresh">
            {say('Neu laden', 'Reload')}
          </Button>
          <Button size="lg" variant="primary">
            {say('Los geht’s', 'Get started')}
          </Button>
        </Line>
        <Line name="IconButton">
          <IconButton icon="plus" label={say('Neu', 'New')} shortcut="⌘N" />
          <IconButton icon="more" label={say('Mehr', 'More')} size="sm" />
          <IconButton icon="phone" label={say('Anrufen', 'Call')} size="lg" />
          <IconButton icon="pin" label={say('Anheften', 'Pin')} active />
          <IconButton icon="send" label={say('Senden', 'Send')} variant="primary" />
          <IconButton icon="edit" label={say('Bearbeiten', 'Edit')} variant="soft" />
          <IconButton icon="trash" label={say('Löschen', 'Delete')} variant="danger" />
          <IconButton icon="download" label={say('Laden', 'Download')} loading />
          <IconButton icon="download" label={say('Sichern', 'Save')} disabled />
          <Kbd>⌘K</Kbd>
          <Kbd>esc</Kbd>
          <Spinner />
        </Line>
      </Section>
      <Section title={say('Wählen', 'Choosing')}>
        <Line name="Segmented">
          <Segmented
            label={say('Zeitraum', 'Range')}
            value={mode}
            onChange={setMode}
            options={[
              { value: 'day', label: say('Tag', 'Day') },
              { value: 'week', label: say('Woche', 'Week') },
              { value: 'month', label: say('Monat', 'Month') },
            ]}
          />
          <Segmented
            kind="tabs"
            label={say('Ansicht', 'View')}
            value={mode}
            onChange={setMode}
            options={[
              { value: 'day', label: say('Offen', 'Open'), n: 4 },
              { value: 'week', label: say('Erledigt', 'Done'), n: 12 },
              { value: 'month', label: say('Archiv', 'Archive'), dot: true, split: true },
            ]}
          />
        </Line>
        <Line name="Switch, Checkbox">
          <Switch on={on} onChange={setOn} label={say('An', 'On')} />
          <Switch on={!on} onChange={(next) => setOn(!next)} label={say('Aus', 'Off')} />
          <Switch on onChange={setOn} disabled label={say('Gesperrt', 'Locked')} />
          <Checkbox
            checked={on}
            onChange={setOn}
            sub={say('Du kannst das jederzeit ändern.', 'You can change this any time.')}
          >
            {say('Angemeldet bleiben', 'Stay signed in')}
          </Checkbox>
          <Checkbox checked="mixed" onChange={setOn}>
            {say('Alle', 'All')}
          </Checkbox>
          <Checkbox checked={false} onChange={setOn} disabled>
            {say('Gesperrt', 'Locked')}
          </Checkbox>
        </Line>
        <Line name="ChoiceRow" wide>
          <div role="radiogroup" aria-label={say('KI', 'AI')} className="gl-stack">
            <ChoiceRow
              on={runtime === 'zavi'}
              onClick={() => setRuntime('zavi')}
              lead={<RuntimeLogo id="zavi" size={28} />}
              title="Zavi"
              sub={say(
                'Reicht für fast alles und braucht kein eigenes Konto.',
                'Enough for almost everything, no account of your own needed.',
              )}
            />
            <ChoiceRow
              on={runtime === 'own'}
              onClick={() => setRuntime('own')}
              lead={<RuntimeLogo id="codex" size={28} />}
              title="Codex"
              sub={say('Nutzt dein eigenes Abo.', 'Uses your own plan.')}
            />
          </div>
        </Line>
      </Section>
      <Section title={say('Schreiben', 'Writing')}>
        <Line name="TextField" wide>
          <TextField
            label={say('E-Mail-Adresse', 'Email address')}
            placeholder="mira@example.com"
            type="email"
          />
          <TextField label={say('Passwort', 'Password')} type="password" defaultValue="sesam" />
          <TextField
            label={say('Kurzname', 'Handle')}
            defaultValue="mira"
            error={say('Diesen Namen gibt es schon.', 'This name is taken.')}
          />
          <TextField
            label={say('Adresse', 'Address')}
            icon="globe"
            end={<Kbd>.com</Kbd>}
            hint={say('Ohne https://', 'Without https://')}
          />
          <TextField label={say('Gesperrt', 'Locked')} disabled defaultValue="7f3a-22" mono />
          <Select
            label={say('Rolle', 'Role')}
            value={role}
            onChange={setRole}
            options={[
              { value: 'admin', label: 'Admin', sub: say('Darf alles ändern', 'May change everything') },
              { value: 'member', label: say('Mitglied', 'Member'), sub: say('Arbeitet mit', 'Works along') },
            ]}
          />
          <TextArea
            label={say('Aufgabe', 'Job')}
            defaultValue={say(
              'Beantwortet Kundenanfragen schnell und freundlich.',
              'Answers customer requests quickly and kindly.',
            )}
          />
          <SearchField
            value={find}
            onChange={setFind}
            placeholder={say('Dateien durchsuchen', 'Search files')}
            end={<Kbd>⌘F</Kbd>}
          />
        </Line>
      </Section>
      <Section title={say('Zeichen', 'Marks')}>
        <Line name="Badge">
          <CountBadge value={3} />
          <CountBadge value={128} mention />
          <CountBadge value={2} tone="error" />
          <StatusChip dot tone="ok">
            {say('Verbunden', 'Connected')}
          </StatusChip>
          <StatusChip dot tone="warn">
            {say('Wartet', 'Waiting')}
          </StatusChip>
          <StatusChip dot tone="error">
            {say('Abgelaufen', 'Expired')}
          </StatusChip>
          <StatusChip tone="accent" icon="sparkle">
            {say('Neu', 'New')}
          </StatusChip>
          <StatusChip>{say('Entwurf', 'Draft')}</StatusChip>
        </Line>
        <Line name="Avatar">
          <Avatar size={40} fallback="MK" status="online" />
          <Avatar size={32} fallback="JL" status="busy" />
          <Avatar size={32} fallback="NB" shape="square" />
          <Avatar size={28} fallback="A" ring />
          <Avatar size={20} fallback="Z" />
          <AvatarStack more={4}>
            {['MK', 'JL', 'NB'].map((name) => (
              <Avatar key={name} size={24} fallback={name} />
            ))}
          </AvatarStack>
          <RuntimeLogo id="zavi" />
          <RuntimeLogo id="claude_code" />
          <RuntimeLogo id="codex" />
        </Line>
        <Line name="Icon" wide>
          <div className="gl-icons">
            {ICON_NAMES.map((name) => (
              <span key={name} title={name}>
                <Icon name={name} />
              </span>
            ))}
          </div>
        </Line>
      </Section>
    </>
  );
}
