/*
 * Renders the switch for images and, below it, a line about one runtime that has no control of its
 * own. What the switch shows and why it is locked both come from the shared lock rules.
 */
import { RuntimeLogo } from 'bolm-ui/runtime';
import { translate } from '@/lib/texts/translate';
import { SettingsCard, SettingsLine } from '@/ui/settings-rows';
import { PrivacySwitchField } from '../lock-notes';
import { privacyLockReason, privacyOptionActive } from '../locks';
import { PrivacySectionHead } from '../section-head';
import type { PrivacySectionProps } from './section-props';

/**
 * The switch shows whether the option takes effect, not the stored value, so it can be off while
 * settings.images is true. An edit carries only the images key and leaves other settings alone.
 */
export function PrivacyImagesSection({ settings, canEdit, onEdit }: PrivacySectionProps) {
  return (
    <>
      <PrivacySectionHead title={translate('privacy.images')} />
      <SettingsCard>
        <PrivacySwitchField
          title={translate('privacy.imagesSwitch')}
          hint={translate('privacy.imagesHint')}
          on={privacyOptionActive(settings, 'images', settings.images)}
          lock={privacyLockReason(settings, 'images')}
          canEdit={canEdit}
          onChange={(images) => onEdit({ images })}
        />
        <SettingsLine
          lead={<RuntimeLogo id="zavi" size={32} />}
          title={translate('privacy.rt.zaviName')}
          sub={translate('privacy.imagesZavi')}
        />
      </SettingsCard>
    </>
  );
}
