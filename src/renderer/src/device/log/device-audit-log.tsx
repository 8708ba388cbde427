/*
 * Shows the log of agents' actions and keeps it current. Entries reach the same state in two ways:
 * a load fetches the stored ones, and a subscription puts each new or changed one on top. Clearing
 * the log runs the load again afterwards. The list starts with a few rows and can be expanded, and
 * each row gets its wording from the helpers in `audit-lines`.
 */
import type { AuditEntry } from '@shared/bolm-bridge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { memo, useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { formatShortDateTime } from '@/ui/dates';
import {
  SettingsCard,
  SettingsEmpty,
  SettingsGroupHead,
  SettingsLine,
  SettingsNote,
} from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { useLoad } from '@/ui/use-load';
import type { DeviceApi } from '../use-device-settings';
import { auditArgSummary, auditMethod, toolLabel, withEntry } from './audit-lines';
import '@/ui/device-access/texts';
import './texts';
import './log.css';

/**
 * Equals the limit to which `withEntry` cuts the list, so live entries don't make it longer than a
 * full load does.
 */
const ASKED = 100;
const AUDIT_PREVIEW_ROWS = 6;

/**
 * Memoized because `withEntry` keeps the other entries' objects, so a new entry doesn't render the
 * existing lines again.
 */
const AuditLine = memo(({ entry }: { entry: AuditEntry }) => {
  const { tool, agentName, approved, error, times = 1, timestamp } = entry;
  const about = auditArgSummary(entry);
  // An error takes the place of the agent and the approval method. With `||`, an empty error or
  // agent name counts as missing too.
  const said = error || `${agentName || '—'} · ${auditMethod(entry)}`;
  return (
    <SettingsLine
      // Refused and failed actions have icons of their own, so that they stand out.
      lead={<Icon name={approved ? (error ? 'alert' : 'check') : 'lock'} size={16} />}
      title={
        <>
          {toolLabel(tool)}
          {about && (
            <>
              {/* A wide space, at which a long path wraps to a line of its own. */}
              {'\u2002'}
              <code className="log-about">{about}</code>
            </>
          )}
        </>
      }
      sub={
        <span data-tone={error ? 'err' : undefined}>
          {said}
          {times > 1 && <b className="log-times">{translate('dev1.auditTimes', { n: times })}</b>}
        </span>
      }
      end={
        <time className="log-time" dateTime={timestamp} data-tone={error || !approved ? 'err' : undefined}>
          {formatShortDateTime(timestamp)}
        </time>
      }
    />
  );
});

/** The live log of what agents have done or tried to do on this computer, newest first. */
export function DeviceAuditLog({ device }: { device: DeviceApi }) {
  const [entries, setEntries] = useState<AuditEntry[] | null>(null);
  const [isExpanded, setExpanded] = useState(false);
  // A failed load gives an empty list, so the skeleton doesn't stay forever. The answer is stored
  // only while this load is still the latest.
  const { load } = useLoad(device, async (isLatest) => {
    const answer = await device.audit(ASKED).catch(() => []);
    if (isLatest()) setEntries(answer);
  });
  // The arrow function returns what `onAudit` returns, which React then uses as the effect's
  // cleanup. An entry that arrives before the first load has finished starts a list of its own.
  useEffect(() => device.onAudit((entry) => setEntries((now) => withEntry(now ?? [], entry))), [device]);

  // Loads the log again, because agents may have done something while it was being cleared.
  const clear = () => void device.clearAudit().then(load, () => {});

  // Null means that nothing has loaded yet, which is different from an empty log.
  const rows = () => {
    if (!entries) return <SectionSkeleton />;
    if (entries.length === 0) {
      return (
        <SettingsCard>
          <SettingsEmpty>{translate('dev1.auditEmpty')}</SettingsEmpty>
        </SettingsCard>
      );
    }
    // With 7 entries, 6 are shown and the button names all 7, not the one that is hidden. With 6
    // or fewer there is no button.
    return (
      <SettingsCard className="log">
        {(isExpanded ? entries : entries.slice(0, AUDIT_PREVIEW_ROWS)).map((entry) => (
          <AuditLine key={entry.id} entry={entry} />
        ))}
        {entries.length > AUDIT_PREVIEW_ROWS && (
          <button type="button" className="log-more" onClick={() => setExpanded(!isExpanded)}>
            {isExpanded ? translate('dev1.auditLess') : translate('dev1.auditMore', { n: entries.length })}
          </button>
        )}
      </SettingsCard>
    );
  };
  return (
    <>
      <SettingsGroupHead
        end={
          <>
            <Button size="sm" variant="ghost" onClick={() => void device.revealAudit().catch(() => {})}>
              {translate('dev1.auditShow')}
            </Button>
            <Button size="sm" variant="ghost" disabled={!entries?.length} onClick={clear}>
              {translate('dev1.auditClear')}
            </Button>
          </>
        }
      >
        {translate('dev1.audit')}
      </SettingsGroupHead>
      {rows()}
      <SettingsNote>{translate('mac.pseudo')}</SettingsNote>
    </>
  );
}
