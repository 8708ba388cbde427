/*
 * Renders two controls for an agent's overview: a primary button that calls `onWrite`, and a menu
 * around the entries that the caller passes as children. It keeps no state of its own.
 */
import { Button } from 'bolm-ui/button';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu } from 'bolm-ui/menu';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';

interface OverviewActionsProps {
  name: string;
  onWrite: () => void;
  /** The entries of the menu beside the button. Without entries, there is no menu. */
  children?: ReactNode;
}

/**
 * `children &&` tests the element that was passed, not its output: a component that renders null
 * still gets a menu button.
 */
export const OverviewActions = ({ name, onWrite, children }: OverviewActionsProps) => (
  <div className="ap-actions">
    <Button variant="primary" icon="thread" onClick={onWrite}>
      {translate('profile.message')}
    </Button>
    {children && (
      <Menu
        align="end"
        trigger={<IconButton icon="more" variant="soft" label={translate('ac.more', { name })} />}
      >
        {children}
      </Menu>
    )}
  </div>
);
