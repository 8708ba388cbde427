/*
 * Shows the app's own shared pieces, in contrast to the kit's controls: avatars, organization
 * marks, module icons, settings rows, pane rows, error messages and skeletons. Most samples are
 * fixed props, and the data in them is made up on the spot. Just the logo picker and the switch
 * row keep state, and one button raises a toast through the `useToast` hook. Handlers that a piece
 * expects but the gallery has no use for are empty functions.
 */
import { Button } from 'bolm-ui/button';
import { MenuChoice, MenuItem } from 'bolm-ui/menu';
import { useState } from 'react';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AgentNameBadge } from '@/ui/agent-name-badge';
import { ErrorBanner, ErrorHint } from '@/ui/error-banner';
import { HumanAvatar } from '@/ui/human-avatar';
import { LogoPicker } from '@/ui/logo-picker';
import { ModuleIcon } from '@/ui/module-icon';
import { StatusPill } from '@/ui/module-status';
import { OrgMark } from '@/ui/org-mark';
import { PaneEmpty, PaneLinkRow, PaneQuiet, SwitchRow } from '@/ui/pane-rows';
import { SettingsSelect } from '@/ui/settings-controls';
import {
  SettingsAddRow,
  SettingsCard,
  SettingsEmpty,
  SettingsField,
  SettingsGroupHead,
  SettingsLine,
  SettingsNote,
  SettingsRowMenu,
} from '@/ui/settings-rows';
import { MessagesSkeleton, RowsSkeleton } from '@/ui/skeletons';
import { useToast } from '@/ui/toast-provider';
import { say } from './say';
import { Line, Section } from './section';

/**
 * `as const` keeps the entries as literal types rather than plain strings, so they can be passed
 * as an avatar's `state`. Each entry also serves as React key, seed and title, so the list must
 * not contain duplicates. For 'idle' the row gets an avatar with seed "idle", state "idle" and
 * title "idle".
 */
const STATES = ['idle', 'working', 'waiting', 'talking', 'success', 'error', 'sleeping'] as const;

/**
 * Mixes kit parts such as Button and MenuItem into the app's rows. Like the other sections it is
 * remounted on a language change, which clears a picked logo and turns the switch off again.
 */
export function Shared() {
  // `Gallery` is rendered inside ToastProvider, and this hook relies on being below it. The button
  // near the end passes a text and an empty function to `toast.show`, so the undo sample has
  // nothing to restore.
  const toast = useToast();
  // Starts as null, meaning that no logo has been picked. The value goes only to the LogoPicker,
  // so a new logo does not appear on the OrgMark samples beside it, even the one with the same
  // name.
  const [logo, setLogo] = useState<string | null>(null);
  // Used by the SwitchRow alone, which is controlled and would not move without it. The language
  // menu above has no such state: its value and its marked entry are both fixed to "Deutsch".
  const [on, setOn] = useState(false);
  // Several samples cover different input shapes of the same piece. ModuleIcon appears with a name
  // alone, with an emoji and with SVG markup in a string. OrgMark appears with and without an id.
  // ErrorBanner gets an object in one case, where the outer braces are JSX and the inner ones the
  // object literal, and a string of JSON together with `remote` in the other. Keep these variants
  // when editing, since each shows a form of input the others do not.
  return (
    <Section title={say('Gemeinsame Teile der Seiten', 'Pieces that pages share')}>
      <Line name="AgentAvatar">
        {STATES.map((state) => (
          <AgentAvatar key={state} seed={state} size={48} state={state} title={state} />
        ))}
        <AgentAvatar brand size={48} interactive />
        <AgentNameBadge agent={{ name: 'Scout', runtime: 'claude_code' }} />
      </Line>
      <Line name="HumanAvatar, OrgMark">
        <HumanAvatar name="Mira Kern" size={32} />
        <HumanAvatar name="" size={24} />
        <OrgMark id="abc" name="Nordlicht GmbH" size={32} />
        <OrgMark id="a" name="Kiosk" />
        <OrgMark name="Mira Kern" />
        <LogoPicker name="Nordlicht GmbH" value={logo} onChange={setLogo} />
      </Line>
      <Line name="ModuleIcon">
        {['os', 'mail', 'github', 'mcp:notes'].map((name) => (
          <ModuleIcon key={name} name={name} size={18} />
        ))}
        <ModuleIcon name="fox" icon="🦊" size={18} />
        <ModuleIcon
          name="sun"
          size={18}
          icon='<svg viewBox="0 0 24 24"><circle cx="12" cy="12" r="9" fill="#e8a33d"/></svg>'
        />
        <StatusPill s={{ tone: 'ok', text: say('Verbunden', 'Connected') }} />
        <StatusPill s={{ tone: 'err', text: say('Zugang abgelaufen', 'Access expired') }} />
        <StatusPill s={{ tone: 'wait', text: say('Prüfe …', 'Checking …') }} />
      </Line>
      <div className="gl-two">
        <div className="gl-stack">
          <SettingsGroupHead sub={say('Womit du dich anmeldest.', 'How you sign in.')}>
            {say('Anmeldung', 'Sign-in')}
          </SettingsGroupHead>
          <SettingsCard>
            <SettingsField
              title={say('Sprache', 'Language')}
              sub={say('Gilt sofort.', 'Applies right away.')}
            >
              <SettingsSelect value="Deutsch" label={say('Sprache', 'Language')}>
                <MenuChoice on title="Deutsch" />
                <MenuChoice title="English" />
              </SettingsSelect>
            </SettingsField>
            <SettingsLine
              lead="key"
              title="MacBook Air"
              sub={say('Angelegt am 3. Mai', 'Added 3 May')}
              end={
                <SettingsRowMenu label={say('Mehr zu MacBook Air', 'More for MacBook Air')}>
                  <MenuItem tone="danger" icon="trash">
                    {say('Entfernen', 'Remove')}
                  </MenuItem>
                </SettingsRowMenu>
              }
            />
            <SettingsAddRow>{say('Passkey hinzufügen', 'Add passkey')}</SettingsAddRow>
            <SettingsEmpty action={say('Einladen', 'Invite')} onAction={() => {}}>
              {say('Noch niemand hier.', 'Nobody here yet.')}
            </SettingsEmpty>
          </SettingsCard>
          <SettingsNote>
            {say('Passkeys bleiben auf deinen Geräten.', 'Passkeys stay on your devices.')}
          </SettingsNote>
          <ErrorBanner lead={say('Nicht gespeichert.', 'Not saved.')}>{{ status: 0 }}</ErrorBanner>
          <ErrorBanner remote>{'{"error":{"message":"invalid_grant"}}'}</ErrorBanner>
          <ErrorHint>{say('Der Name fehlt noch.', 'The name is missing.')}</ErrorHint>
        </div>
        <div className="gl-stack">
          <SwitchRow
            title={say('Bildschirm sehen', 'See the screen')}
            sub={say('Nur wenn du dabei bist.', 'Only while you are there.')}
            on={on}
            onChange={setOn}
          />
          <PaneLinkRow icon="plug" to={say('Module', 'Modules')}>
            {say('Alle Verbindungen', 'All connections')}
          </PaneLinkRow>
          <PaneQuiet action={say('Zeitplan anlegen', 'Add schedule')} onAction={() => {}}>
            {say('Noch kein Zeitplan.', 'No schedule yet.')}
          </PaneQuiet>
          <PaneEmpty
            art={<AgentAvatar seed="nap" state="sleeping" size={72} />}
            title={say('Noch nichts los', 'All quiet')}
          >
            {say('Läufe dieses Agents erscheinen hier.', 'This agent’s runs show up here.')}
          </PaneEmpty>
          <Button
            icon="undo"
            onClick={() => toast.show(say('Zeitplan gelöscht', 'Schedule deleted'), () => {})}
          >
            {say('Toast mit Rückgängig', 'Toast with undo')}
          </Button>
          <RowsSkeleton />
        </div>
      </div>
      <MessagesSkeleton />
    </Section>
  );
}
