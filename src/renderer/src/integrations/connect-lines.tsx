/*
 * Renders the lines around connecting a module: what the connection permits or rules out, and how
 * its test went. The components hold no state and work from their props alone.
 */
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { Notice } from 'bolm-ui/notice';
import type { ReactNode } from 'react';
import type { ModuleCheck } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleCheckFailure } from '@/modules/module-check-note';
import './texts';
import './connect-dialog.css';

interface PermissionRowProps {
  icon: IconName;
  children: ReactNode;
  sub?: ReactNode;
  /** Whether the line says what isn't possible. */
  no?: boolean;
}

/** A line that explains one consequence of connecting a module. */
export const PermissionRow = ({ icon, children, sub, no }: PermissionRowProps) => (
  <p className="arm-fact" data-no={no || undefined}>
    <Icon name={icon} size={15} />
    <span>
      {children}
      {sub && <small>{sub}</small>}
    </span>
  </p>
);

/**
 * A named tool takes precedence over the count. Without one, a tools_count of 3 gives 'arm.testOk'
 * with n = 3, and a missing count gives n = 0.
 */
const foundText = ({ tool, tools_count: n = 0 }: ModuleCheck): string =>
  tool ? translate('arm.testOkTool', { tool }) : translate('arm.testOk', { n });

/** A short note with the result of a connection test. */
export function CompactModuleCheckNote({ check }: { check: ModuleCheck }) {
  if (check.ok) {
    return (
      <Notice tone="ok" icon="check" role="status">
        {foundText(check)}
      </Notice>
    );
  }
  // The role alert interrupts a screen reader, unlike status above. The raw error text follows the
  // explanation only if it isn't empty.
  return (
    <Notice tone="error" icon="alert" role="alert">
      <ModuleCheckFailure error={check.error} />
      {check.error && <code className="bw-error-line">{check.error}</code>}
    </Notice>
  );
}
