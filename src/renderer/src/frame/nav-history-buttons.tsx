/*
 * Draws the back and forward buttons as one labelled group. Each button asks `useCanNavigate`
 * whether there is a place in its direction and passes a click on to `navigateHistory`. The
 * buttons keep no state of their own, so they follow the shared history however the person moves.
 */
import { cx } from 'bolm-ui/cx';
import { IconButton } from 'bolm-ui/icon-button';
import type { IconName } from 'bolm-ui/icon-names';
import { translate } from '@/lib/texts/translate';
import { isMacPlatform } from '@/ui/platform';
import type { NavDirection } from './nav-entries';
import { navigateHistory, useCanNavigate } from './nav-history';
import './nav-history-buttons.css';

interface HistoryButtonProps {
  direction: NavDirection;
  icon: IconName;
  label: string;
  shortcut: string;
  /**
   * With `false`, the button gets a `tabIndex` of -1: the Tab key skips it, but it can still be
   * clicked.
   */
  tabStop: boolean;
}

/**
 * `aria-disabled` doesn't block clicks, so the click handler has to check `enabled` itself.
 */
function HistoryButton({ direction, tabStop, ...button }: HistoryButtonProps) {
  const enabled = useCanNavigate(direction);
  return (
    <IconButton
      {...button}
      size="sm"
      tipSide="bottom"
      // Not `disabled`, because the button would lose the focus when the last place is reached.
      aria-disabled={!enabled}
      tabIndex={tabStop ? undefined : -1}
      onClick={() => enabled && void navigateHistory(direction, 'button')}
    />
  );
}

export function NavHistoryButtons({ className, tabStop = true }: { className?: string; tabStop?: boolean }) {
  // The shortcuts here are only displayed. `navKeyDirection` decides which keys work, so a change
  // there needs the same change here.
  const mac = isMacPlatform();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for form fields
    <div role="group" className={cx('nav-history', className)} aria-label={translate('navHistory.label')}>
      <HistoryButton
        direction={-1}
        icon="chevronLeft"
        label={translate('navHistory.back')}
        shortcut={mac ? '⌘[' : 'Alt+←'}
        tabStop={tabStop}
      />
      <HistoryButton
        direction={1}
        icon="chevronRight"
        label={translate('navHistory.forward')}
        shortcut={mac ? '⌘]' : 'Alt+→'}
        tabStop={tabStop}
      />
    </div>
  );
}
