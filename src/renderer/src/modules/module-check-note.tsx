/*
 * Turns the outcome of a module's connection test into what the person sees: a spinner while it
 * runs, nothing if there is no result, otherwise a notice of success or failure. `busy` wins over
 * `check`, so an earlier result disappears while a new test runs. The wording of a failure comes
 * from `checkFailure`, and the raw error stays readable below it in a code line.
 */
import { Notice } from 'bolm-ui/notice';
import { Spinner } from 'bolm-ui/spinner';
import { useState } from 'react';
import type { ModuleCheck } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { formatRelative } from '@/ui/dates';
import { checkFailure } from './connection';
import './texts';
import './modules.css';

/** Explains a failed test in words that the person understands. */
export const ModuleCheckFailure = ({ error }: Pick<ModuleCheck, 'error'>) => {
  const { title, text } = checkFailure(error);
  return (
    <>
      <b>{title}</b>: {text}
    </>
  );
};

/**
 * A check without a tool name is described by the number of tools instead: 12 tools in 80 ms give
 * `n` 12 and `ms` 80. The defaults turn a missing number into 0, but not null.
 */
function answered({ tool, tools_count = 0, duration_ms: ms = 0, checked_at }: ModuleCheck): string {
  const what = tool
    ? translate('modmgr.testOkDetail', { tool, ms })
    : translate('modmgr.testOkList', { n: tools_count, ms });
  return `${what} · ${translate('modmgr.checkedAt', { when: formatRelative(checked_at) })}`;
}

interface ModuleCheckNoteProps {
  check: ModuleCheck | null | undefined;
  busy: boolean;
}

/** The result of a connection test. */
export function ModuleCheckNote({ check, busy }: ModuleCheckNoteProps) {
  /** Whether the test has run here. Screen readers don't announce an earlier one when the page opens. */
  const [isNew, setIsNew] = useState(busy);
  // Set while rendering, which React allows because the condition stops it after one pass. It
  // isn't reset when `busy` ends, so the result that follows still gets its `status` role.
  if (busy && !isNew) setIsNew(true);
  if (busy) {
    return (
      <p className="mod-line">
        <Spinner size={14} label="" />
        {translate('modmgr.testing')}
      </p>
    );
  }
  if (!check) return null;
  if (check.ok) {
    return (
      <Notice tone="ok" icon="check" role={isNew ? 'status' : undefined}>
        <b>{translate('modmgr.testOk')}</b>
        <small className="mod-hint">{answered(check)}</small>
      </Notice>
    );
  }
  return (
    <Notice tone="error" icon="alert" role="alert">
      <ModuleCheckFailure error={check.error} />
      <small className="mod-hint">
        {translate('modmgr.testFailHint')} {check.tool && <code>{check.tool}</code>}
      </small>
      <code className="bw-error-line">{check.error || translate('modmgr.status.error')}</code>
    </Notice>
  );
}
