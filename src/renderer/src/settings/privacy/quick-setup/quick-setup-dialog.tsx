/*
 * Shows a small dialog that switches on protection for one organisation, without the full settings
 * page. A hook loads the settings, carries out the switching and reports a phase, from which the
 * button text and the notices follow. The two rows only display the state; the single action is
 * the primary button. Closing can be triggered by the person, by a change of organisation or
 * through the hook, so all these ways share one function that takes effect once.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Group } from 'bolm-ui/group';
import { Icon, type IconProps } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Menu, MenuItem } from 'bolm-ui/menu';
import { Notice } from 'bolm-ui/notice';
import { Skeleton } from 'bolm-ui/skeleton';
import { useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { useOrgRole } from '@/ui/org-role';
import { SectionError } from '@/ui/section-states';
import { useCloseOnContextSwitch } from '@/ui/use-close-on-context-switch';
import { privacyConsentRequired, privacyOptionActive } from '../locks';
import { useQuickSetup } from './use-quick-setup';
import '../texts';
import './texts';
import './quick-setup.css';

interface PrivacyQuickSetupDialogProps {
  /** The organisation to set up. By default, it is the one that the person works in. */
  named?: string;
  onClose: () => void;
  /**
   * Called instead of onClose when the person goes to the full settings.
   */
  onAllSettings: () => void;
}

interface SwitchStateProps {
  icon: IconProps['name'];
  title: string;
  hint: string;
  /**
   * Adds a tick with a spoken label. When off, the row has no mark at all.
   */
  on: boolean;
}

/**
 * A row without a control: the person can't switch the two settings separately here.
 */
function SwitchState({ icon, title, hint, on }: SwitchStateProps) {
  return (
    <ListRow
      variant="item"
      look="card"
      lead={<Icon name={icon} />}
      title={title}
      sub={hint}
      end={
        on && (
          <span className="quick-setup-on" role="img" aria-label={translate('setupPrivacy.on')}>
            <Icon name="check" />
          </span>
        )
      }
    />
  );
}

export function PrivacyQuickSetupDialog({ named, onClose, onAllSettings }: PrivacyQuickSetupDialogProps) {
  const { orgId, canAdmin } = useOrgRole(named);
  const isContext = useStore((state) => state.contextOrgId === orgId);
  // A ref rather than state, because callbacks from an earlier render must see the new value at
  // once.
  const closed = useRef(false);
  // Passed to the dialog, the cancel button, the context switch and the setup hook. Later calls do
  // nothing, so the caller hears of the closing once.
  const close = () => {
    if (!closed.current) onClose();
    closed.current = true;
  };
  useCloseOnContextSwitch(close);
  const { settings, loadError, load, phase, error, switchOn } = useQuickSetup(orgId, close);
  // Until the settings are loaded, the role alone decides; afterwards an explicit false overrides
  // it.
  const canEdit = canAdmin && settings?.can_edit !== false;
  // Without the detection service the primary button is disabled, even though the main switch
  // alone might work.
  const unavailable = settings?.availability.auto_detect.reason === 'pii_unavailable';
  // Consent matters only while detection is still off. If it is already on, there is nothing left
  // to ask for.
  const asksConsent = settings && !settings.auto_detect && privacyConsentRequired(settings);
  // After a first attempt, the button offers to try again but calls the same function.
  const tried = phase === 'consent' || phase === 'error';

  // A loading error, the placeholder and the content are told apart by loadError and settings, and
  // the button stays disabled until settings exist. Missing rights hide the notices on
  // availability and on needed consent, since the person couldn't act on them. Once the phase is
  // "consent", the waiting notice replaces the one announcing that consent is needed.
  return (
    <Dialog
      title={translate('setupPrivacy.title')}
      description={translate('setupPrivacy.lead')}
      onClose={close}
      quietFocus
      more={
        // The settings page can show only the organisation that the person works in.
        isContext && (
          <Menu align="end" trigger={<IconButton icon="more" label={translate('s1.more')} />}>
            <MenuItem
              icon="settings"
              onSelect={() => {
                // Marks the dialog as closed before leaving. If opening the settings also triggers
                // close, onClose isn't called on top of onAllSettings.
                closed.current = true;
                onAllSettings();
              }}
            >
              {translate('setupPrivacy.all')}
            </MenuItem>
          </Menu>
        )
      }
      footer={
        <>
          <Button variant="ghost" onClick={close}>
            {translate('setupPrivacy.cancel')}
          </Button>
          <Button
            variant="primary"
            loading={phase === 'saving'}
            disabled={!settings || !canEdit || unavailable}
            onClick={switchOn}
          >
            {translate(tried ? 'setupPrivacy.retry' : 'setupPrivacy.enable')}
          </Button>
        </>
      }
    >
      <div className="quick-setup">
        {loadError !== undefined && (
          <SectionError
            error={loadError}
            title={translate('setupPrivacy.loadFailed')}
            unavailableTitle={translate('privacy.unavailable')}
            onRetry={() => void load()}
          />
        )}
        {!settings && loadError === undefined && (
          <div className="quick-setup" role="status" aria-label={translate('loading')}>
            <Skeleton h={44} r={8} />
            <Skeleton h={44} r={8} />
          </div>
        )}
        {settings && (
          <>
            <Group look="card">
              <SwitchState
                icon="lock"
                title={translate('setupPrivacy.main')}
                hint={translate('setupPrivacy.mainHint')}
                on={settings.enabled}
              />
              <SwitchState
                icon="sparkle"
                title={translate('setupPrivacy.auto')}
                hint={translate('setupPrivacy.autoHint')}
                on={privacyOptionActive(settings, 'auto_detect', settings.auto_detect)}
              />
            </Group>
            {!canEdit && <Notice>{translate('setupPrivacy.readOnly')}</Notice>}
            {canEdit && unavailable && <Notice>{translate('setupPrivacy.unavailable')}</Notice>}
            {canEdit && phase !== 'consent' && asksConsent && (
              <Notice>{translate('setupPrivacy.consent')}</Notice>
            )}
            {phase === 'consent' && (
              <Notice icon="clock" role="status">
                {translate('setupPrivacy.waitingConsent')}
              </Notice>
            )}
            {phase === 'error' && (
              <Notice tone="error" role="alert">
                {translate('setupPrivacy.failed', { error })}
              </Notice>
            )}
          </>
        )}
      </div>
    </Dialog>
  );
}
