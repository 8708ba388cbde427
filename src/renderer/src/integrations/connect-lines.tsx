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
  /** Says what isn't possible. */
  no?: boolean;
}

/** One fact about what a connection means. */
export const PermissionRow = ({ icon, children, sub, no }: PermissionRowProps) => (
  <p className="arm-fact" data-no={no || undefined}>
    <Icon name={icon} size={15} />
    <span>
      {children}
      {sub && <small>{sub}</small>}
    </span>
  </p>
);

const foundText = ({ tool, tools_count: n = 0 }: ModuleCheck): string =>
  tool ? translate('arm.testOkTool', { tool }) : translate('arm.testOk', { n });

/** The result of a connection test in few words. */
export function CompactModuleCheckNote({ check }: { check: ModuleCheck }) {
  if (check.ok) {
    return (
      <Notice tone="ok" icon="check" role="status">
        {foundText(check)}
      </Notice>
    );
  }
  return (
    <Notice tone="error" icon="alert" role="alert">
      <ModuleCheckFailure error={check.error} />
      {check.error && <code className="bw-error-line">{check.error}</code>}
    </Notice>
  );
}
