/*
 * Puts together the privacy page for one organisation. A hook supplies the saved settings, a
 * version with the unsaved edits and the pending patch; the sections show the edited version and
 * send partial edits back. The save bar gets the number of changes and the functions to save or
 * discard them. The setup wizard works on the saved settings instead and hands its result back to
 * the hook. Custom terms are loaded separately and shared by the wizard, the preview and the
 * advanced section.
 */
import { Button } from 'bolm-ui/button';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import { useOrgRole } from '@/ui/org-role';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsField, SettingsLine, SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { PrivacyAdvancedSection } from './advanced-section';
import { privacyChangeCount } from './changes';
import { PrivacyHeroExample } from './hero-example';
import { PrivacyPreviewBox } from './keys/preview-box';
import { PrivacyLockNote } from './lock-notes';
import { privacyOptionActive } from './locks';
import { PrivacyImagesSection } from './options/images-section';
import { PrivacyMcpSection } from './options/mcp-section';
import { PrivacyModulesSection } from './options/modules-section';
import { PrivacySharingSection } from './options/sharing-section';
import { PrivacyStrengthSection } from './options/strength-section';
import { PrivacyRuntimeTable } from './runtime-table';
import { PrivacyHint, PrivacySectionHead } from './section-head';
import { useCustomTerms } from './terms/use-custom-terms';
import { usePrivacySettings } from './use-privacy-settings';
import { PrivacySetupWizard } from './wizard/setup-wizard';
import '@/rich-text/texts';
import '@/privacy/texts';
import './texts';
import './privacy.css';

export function PrivacyPage() {
  const { orgId, canAdmin } = useOrgRole();
  // The key remounts the page when the organisation changes, so unsaved edits and an open wizard
  // don't carry over to another one.
  return orgId && <PrivacySettingsPage key={orgId} orgId={orgId} canAdmin={canAdmin} />;
}

function PrivacySettingsPage({ orgId, canAdmin }: { orgId: string; canAdmin: boolean }) {
  // Use saved for what the service has and shown for what the person sees. The remaining functions
  // stay in more.
  const { saved, shown, pending, error, load, edit, save, ...more } = usePrivacySettings(orgId);
  const terms = useCustomTerms(orgId);
  const [wizard, setWizard] = useState(false);
  // Only an explicit false takes the right away. Before loading, or if the field is missing, the
  // role alone decides.
  const canEdit = canAdmin && saved?.can_edit !== false;
  // Compared with false on purpose: while nothing is loaded, the page must not claim that
  // protection is off.
  const isOff = shown?.enabled === false;
  // An outdated service takes precedence over missing rights. It only adds a note here: the main
  // switch stays usable for those who can edit.
  const mainLock = saved && (saved.legacy ? 'server_outdated' : canEdit ? null : 'read_only');
  // People who can't edit report zero changes, whatever is pending.
  useSaveBarSection({
    id: 'privacy',
    label: translate('privacy.title'),
    count: canEdit ? privacyChangeCount(pending) : 0,
    save,
    discard: more.discard,
  });
  // The wizard needs loaded settings, the right to edit and a service with more than the main
  // switch.
  const canSetUp = saved && canEdit && !saved.legacy;
  // Used in two places, one at a time: in a highlighted card if configured is exactly false,
  // otherwise in the page head.
  const openWizard = (variant?: 'primary') => (
    <Button size="sm" variant={variant} icon="sparkle" onClick={() => setWizard(true)}>
      {translate('privacy.wizard.open')}
    </Button>
  );
  // Loads both sources again, as one button serves the whole page.
  const retry = () => {
    void load();
    void terms.load();
  };
  // Stays empty until there are settings to show, and so also decides whether the option sections
  // appear.
  const section = shown && { settings: shown, canEdit, onEdit: edit };

  // A loading error replaces the settings only if nothing was loaded before; otherwise it is a
  // banner above them. The preview gets the saved values, so a hint appears while changes are
  // pending. It relies on saved being present whenever shown is. The runtime table and the
  // advanced section are outside these conditions and appear even if loading fails.
  return (
    <>
      <SettingsPageHead
        title={translate('privacy.title')}
        sub={translate('privacy.head')}
        end={canSetUp && saved.configured !== false && openWizard()}
      />
      {canSetUp && saved.configured === false && (
        <SettingsCard soft>
          <SettingsLine
            lead="sparkle"
            title={translate('privacy.wizard.hintTitle')}
            sub={translate('privacy.wizard.hintText')}
            end={openWizard('primary')}
          />
        </SettingsCard>
      )}
      {canSetUp && wizard && (
        <PrivacySetupWizard
          orgId={orgId}
          settings={saved}
          terms={terms.items}
          onApplied={(settings, created, decided) => {
            // The wizard may finish without returning settings; then they are fetched again.
            if (settings) more.replace(settings);
            else void load();
            // Edits to what the wizard has decided are dropped, so that an older unsaved choice
            // doesn't cover the new result.
            more.dropEdits(decided);
            // New terms go to the front. The update starts from the current list, not from the one
            // passed to the wizard.
            if (created.length > 0) terms.change((now) => [...created, ...now]);
          }}
          onClose={() => setWizard(false)}
        />
      )}
      {error !== undefined && !saved ? (
        <SectionError
          error={error}
          title={translate('privacy.loadFailed')}
          unavailableTitle={translate('privacy.unavailable')}
          onRetry={retry}
        />
      ) : shown ? (
        <>
          {error !== undefined && <ErrorBanner onRetry={retry}>{error}</ErrorBanner>}
          {/* The example replaces only the kinds of details that are detected. */}
          <PrivacyHeroExample
            enabled={shown.enabled}
            replaces={(kind) => privacyOptionActive(shown, 'categories', shown.categories[kind])}
          />
          <SettingsCard>
            <SettingsField title={translate('privacy.switch')} sub={translate('privacy.switchSub')}>
              <Switch
                label={translate('privacy.switch')}
                on={shown.enabled}
                disabled={!canEdit}
                onChange={(enabled) => edit({ enabled })}
              />
            </SettingsField>
            <PrivacyLockNote reason={mainLock} canEdit={canEdit} />
          </SettingsCard>
        </>
      ) : (
        <div className="privacy-loading">
          <SectionSkeleton />
        </div>
      )}
      {section && (
        <>
          <PrivacyStrengthSection {...section} />
          <PrivacySectionHead
            title={translate('privacy.preview')}
            intro={translate('privacy.previewIntro')}
          />
          {privacyChangeCount(pending) > 0 && <PrivacyHint>{translate('privacy.previewSaved')}</PrivacyHint>}
          <PrivacyPreviewBox
            orgId={orgId}
            terms={terms.items}
            enabled={saved!.enabled}
            autoDetect={privacyOptionActive(saved!, 'auto_detect', saved!.auto_detect)}
          />
          <PrivacyImagesSection {...section} />
          <PrivacyModulesSection {...section} />
          {shown.mcp_known && <PrivacyMcpSection {...section} />}
          {shown.feedback_share_known && <PrivacySharingSection {...section} />}
        </>
      )}

      <PrivacySectionHead title={translate('privacy.handling')} />
      {isOff && <PrivacyHint>{translate('privacy.handlingOff')}</PrivacyHint>}
      <PrivacyRuntimeTable />
      <PrivacyAdvancedSection orgId={orgId} canAdmin={canAdmin} isOff={isOff} terms={terms} />
    </>
  );
}
