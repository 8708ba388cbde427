/*
 * Turns a module's privacy state into labelled rows, with the rules for who appears left to
 * privacyStatusRows, and draws nothing if there are no rows.
 */
import { Icon } from 'bolm-ui/icon';
import { type PrivacyStatusOptions, privacyStatusRows } from 'bolm-ui/privacy/notice';
import type { ModuleRecord } from '@/lib/records/modules';
import { privacyNoticeLabels } from './notice-labels';
import './modules.css';

/** Shows who has accepted a module's privacy notice, and who still has to. */
export function ModulePrivacyStatus({ m, opts }: { m: ModuleRecord; opts: PrivacyStatusOptions }) {
  const labels = privacyNoticeLabels();
  // Each row carries its context in ctx, which is also its React key, so a context may appear once
  // at most. The organisation's row keeps its own icon whether or not it has accepted.
  const rows = privacyStatusRows(m, opts, labels);
  if (rows.length === 0) return null;
  return (
    <section className="mod-privacy" aria-label={labels.row}>
      <p className="mod-privacy-head">
        <Icon name="lock" size={14} />
        {labels.row}
      </p>
      {rows.map(({ ctx, ok, needs, title, state, hint }) => (
        <div key={ctx} className="mod-privacy-row" data-ctx={ctx} data-ok={ok} data-needs={needs}>
          <Icon name={ctx === 'org' ? 'users' : ok ? 'check' : 'alert'} size={14} />
          <div>
            <b>{title}</b> {state}
            {hint && <small>{hint}</small>}
          </div>
        </div>
      ))}
    </section>
  );
}
