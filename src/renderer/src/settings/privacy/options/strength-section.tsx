/*
 * Offers the choice between replacing only own terms and also detecting details, followed by a
 * switch for each kind of detail. The choice is stored as the single flag auto_detect, and the
 * kinds as flags by category. Each part has its own lock, and the effective states decide what is
 * shown as selected or on. All changes leave as partial edits.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { ListRow } from 'bolm-ui/list-row';
import { PRIVACY_CATEGORIES } from '@/lib/api/privacy-settings';
import { translate } from '@/lib/texts/translate';
import { SettingsCard } from '@/ui/settings-rows';
import { PrivacyLockNote, PrivacyLockTip, shownLockReason } from '../lock-notes';
import { privacyLockReason, privacyOptionActive } from '../locks';
import { PrivacySectionHead } from '../section-head';
import type { PrivacySectionProps } from './section-props';

/**
 * Lets admins choose whether only the organisation's own terms are replaced or also detected details, and of which
 * kinds.
 */
export function PrivacyStrengthSection({ settings, canEdit, onEdit }: PrivacySectionProps) {
  const lock = privacyLockReason(settings, 'auto_detect');
  // Decides which of the two rows is selected, so exactly one always is. It is the effective
  // state, which can differ from the stored flag.
  const detects = privacyOptionActive(settings, 'auto_detect', settings.auto_detect);
  // This note belongs to the choice and gets a card of its own, as the choice rows aren't inside
  // one.
  const note = shownLockReason(lock, canEdit);
  // The kinds are locked separately because they have no effect without detection, even where
  // detection itself could be switched on.
  const kindsLock = privacyLockReason(settings, 'categories');
  const kindsNote = shownLockReason(kindsLock, canEdit);
  // The terms row ignores the detection lock, so a reason that prevents switching detection on,
  // such as missing consent, doesn't disable the way back. The detection row is never disabled
  // while selected. Clicking the selected row makes no edit. Further down, the note on the kinds
  // is left out if it equals the upper one, so the same reason isn't shown twice.
  return (
    <>
      <PrivacySectionHead title={translate('privacy.strength')} intro={translate('privacy.strengthIntro')} />
      <div className="ap-choices" role="radiogroup" aria-label={translate('privacy.strength')}>
        <ChoiceRow
          lead={<Icon name="tag" />}
          title={translate('privacy.strength.terms')}
          sub={translate('privacy.strength.termsSub')}
          on={!detects}
          disabled={!canEdit || settings.legacy || !settings.enabled}
          onClick={() => detects && onEdit({ auto_detect: false })}
        />
        <ChoiceRow
          lead={<Icon name="sparkle" />}
          title={translate('privacy.strength.auto')}
          sub={translate('privacy.strength.autoSub')}
          on={detects}
          disabled={!detects && (!canEdit || lock !== null)}
          onClick={() => detects || onEdit({ auto_detect: true })}
        />
      </div>
      {note && (
        <SettingsCard>
          <PrivacyLockNote reason={note} canEdit={canEdit} />
        </SettingsCard>
      )}

      <PrivacySectionHead title={translate('privacy.catsTitle')} />
      <SettingsCard>
        {/* biome-ignore lint/a11y/useSemanticElements: a fieldset has a default style that doesn't fit */}
        <div
          className="privacy-kinds"
          role="group"
          aria-label={translate('privacy.categories')}
          data-locked={kindsLock !== null || undefined}
        >
          {PRIVACY_CATEGORIES.map((code) => (
            <PrivacyLockTip key={code} reason={kindsLock}>
              <ListRow
                variant="switch"
                title={translate(`privacy.cat.${code}`)}
                on={privacyOptionActive(settings, 'categories', settings.categories[code])}
                disabled={!canEdit || kindsLock !== null}
                onChange={(on) => onEdit({ categories: { [code]: on } })}
              />
            </PrivacyLockTip>
          ))}
        </div>
        {kindsNote !== note && <PrivacyLockNote reason={kindsNote} canEdit={canEdit} />}
      </SettingsCard>
    </>
  );
}
