/*
 * Shows the system side of the notification settings: whether notifications are allowed, a button
 * that sends a test and, on macOS and Windows, buttons that lead to further settings. The state
 * from useNotifyState selects one entry of STATES, so colour, chip and explanation change
 * together. The same agent name goes into the hint next to the test button and into the test
 * notification itself.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { withoutGuide } from '@/store/agents/agents';
import { getNotifySound, notifySoundFor } from '@/store/inbox/notify-prefs';
import { notifyHead, notifyHeadTexts } from '@/store/inbox/notify-words';
import { getBridge, useStore } from '@/store/state';
import { useNotifyState } from '@/ui/notify-state';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { translateRich } from '@/ui/translate-rich';
import { openSettings } from '@/ui/window-events';

const SENT_MS = 2400;

/**
 * The block indexes this table directly with the state, so a new state needs an entry here and in
 * OTHER_SUBS.
 */
const STATES = {
  ok: { tone: 'ok', chip: 'notify.stateOk', sub: 'notify.allowedOk' },
  denied: { tone: 'warn', chip: 'notify.stateDenied', sub: 'notify.allowedDenied' },
  unknown: { tone: 'neutral', chip: 'notify.stateUnknown', sub: 'notify.allowedUnknown' },
} as const;

/**
 * Nothing waits for the result. Without a bridge the optional chain stops before the catch, and a
 * rejected call is swallowed. The sound fields are spread last, so they win over a field of the
 * same name above them. The sound is picked with focused set to false, even though the settings
 * window is in use during the test.
 */
function sendProbe(name: string, mac: boolean): void {
  getBridge()
    ?.notify({
      title: notifyHead('decision', name, false, notifyHeadTexts()),
      body: translate('notify.probeBody'),
      agentId: null,
      name,
      probe: true,
      ...notifySoundFor(getNotifySound(), { focused: false, mac }),
    })
    .catch(() => {});
}

/**
 * A click disables the button for 2400 ms, so quick repeated clicks don't send several tests.
 */
function ProbeButton({ onSend }: { onSend: () => void }) {
  const [sent, setSent] = useState(false);
  useEffect(() => {
    if (!sent) return;
    const timer = setTimeout(() => setSent(false), SENT_MS);
    // Stops the timer if the button disappears before the time is up.
    return () => clearTimeout(timer);
  }, [sent]);
  return (
    <Button
      size="sm"
      icon={sent ? 'check' : undefined}
      disabled={sent}
      onClick={() => {
        setSent(true);
        onSend();
      }}
    >
      {translate(sent ? 'notify.probeSent' : 'notify.probeSend')}
    </Button>
  );
}

/** Texts for Linux, which don't name the operating system. */
const OTHER_SUBS = {
  ok: 'notify.allowedOkOther',
  denied: 'notify.allowedDeniedOther',
  unknown: 'notify.allowedUnknown',
} as const;

/** Shows whether the operating system allows notifications, and sends a test. There is nothing to save here. */
export function NotificationSystemBlock({ mac, win }: { mac: boolean; win: boolean }) {
  const state = useNotifyState();
  const { tone, chip, sub } = STATES[state];
  // On other systems the texts come from OTHER_SUBS, and the buttons for further settings are left
  // out.
  const named = mac || win;
  // The first active agent gives the name. The fixed name is used when none is active.
  const name =
    useStore(({ agents }) => withoutGuide(agents).find((agent) => agent.is_active)?.name) ?? 'Zavi';
  return (
    <>
      <SettingsGroupHead>{translate(named ? 'notify.system' : 'notify.systemOther')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField title={translate('notify.allowed')} sub={translate(named ? sub : OTHER_SUBS[state])}>
          <StatusChip dot tone={tone}>
            {translate(chip)}
          </StatusChip>
          {named && (
            <Button
              size="sm"
              variant="ghost"
              iconEnd="external"
              onClick={() => void getBridge()?.openNotifySettings()}
            >
              {translate('notify.openSettings')}
            </Button>
          )}
        </SettingsField>
        <SettingsField title={translate('notify.probe')} sub={translate('notify.probeSub', { name })}>
          <ProbeButton onSend={() => sendProbe(name, mac)} />
        </SettingsField>
        {named && (
          <SettingsField title={translate('notify.island')} sub={translateRich('notify.islandSub')}>
            <Button size="sm" variant="ghost" onClick={() => openSettings('mac')}>
              {translate('notify.islandOpen')}
            </Button>
          </SettingsField>
        )}
      </SettingsCard>
    </>
  );
}
