/*
 * Edits the name and logo of an organisation as a patch on top of the saved profile. The inputs
 * write only to usePatchForm, and the section registers its change count, validity, save and
 * discard with the save bar, so there is no save button here. Saving checks a changed name against
 * the service, sends the changed fields and then reports them to the parent. Without canAdmin the
 * name is disabled and the logo buttons are missing.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import type { OrgDetail } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { useLogoFile } from '@/ui/logo-file';
import { OrgMark } from '@/ui/org-mark';
import { conflictError } from '@/ui/save/conflict-error';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveAll, useSaveBarSection } from '@/ui/save/save-bar-section';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import './organisation.css';

const NAME_MAX = 80;

interface OrgProfile {
  name: string;
  avatar_url: string | null;
}

interface OrgProfileFormProps {
  org: OrgDetail;
  canAdmin: boolean;
  /** Called with the fields that were saved. */
  onChange: (fields: Partial<OrgProfile>) => void;
}

export function OrgProfileForm({ org, canAdmin, onChange }: OrgProfileFormProps) {
  const saveAll = useSaveAll();
  // A missing logo becomes null, the same value that the remove button sets, so "no logo" has a
  // single form.
  const saved: OrgProfile = { name: org.name, avatar_url: org.avatar_url ?? null };
  const form = usePatchForm(saved);
  const { name, avatar_url: logo } = form.value ?? saved;
  // Validity, saving and the preview use the trimmed name, while the input keeps the raw text.
  // Otherwise, the space typed after "Nord" would vanish before the next word could follow.
  const trimmed = name.trim();
  // A picked logo goes only into the form. It appears in the preview at once but is sent with the
  // next save.
  const logoFile = useLogoFile((picked) => form.set('avatar_url', picked));

  // For viewers without admin rights the count is 0, so the section reports no changes to save.
  useSaveBarSection({
    id: 'org',
    label: translate('settings.org'),
    count: canAdmin ? form.count : 0,
    valid: trimmed !== '',
    value: trimmed,
    save: async () => {
      // The patch is kept from the start, so `stored` gets what this save was based on and not
      // something typed during the requests.
      const { patch, stored } = form;
      // Trims the name only if it was changed. { name: ' Nord ' } is sent as { name: 'Nord' },
      // while a patch with only a logo gets no name added.
      const sent = { ...patch, ...(patch.name !== undefined && { name: trimmed }) };
      if (sent.name !== undefined) {
        // Reads the current name just before writing, because somebody else may have changed it
        // since this form was loaded. A save with only a new logo skips this request.
        const newest = (await getApi()!.getOrg(org.id)).name;
        // Only the name is replaced by the newest value and the logo stays as saved, so the check
        // concerns the name alone.
        if (form.conflictsWith({ ...saved, name: newest }).length > 0) {
          // The parent learns the newest name before the error ends the save. Nothing has been
          // written at this point.
          onChange({ name: newest });
          throw conflictError([translate('s1.org.name')]);
        }
      }
      await getApi()!.updateOrg(org.id, sent);
      // The form gets its own untrimmed patch, which matches what it holds. The parent gets
      // `sent`, which is what the service received.
      stored(patch);
      onChange(sent);
    },
    discard: form.reset,
  });

  // With an empty input, the logo tile and the preview fall back to the saved name.
  const shownName = trimmed || org.name;
  return (
    <>
      <SettingsCard>
        <SettingsField
          title={translate('s1.org.name')}
          sub={translate('s1.org.nameHint')}
          htmlFor="bolm-org-name"
        >
          <span
            className="bw-input-wrap org-name-field"
            data-size="sm"
            data-invalid={trimmed ? undefined : ''}
            data-disabled={canAdmin ? undefined : ''}
          >
            <input
              id="bolm-org-name"
              className="bw-input"
              value={name}
              maxLength={NAME_MAX}
              disabled={!canAdmin}
              aria-invalid={trimmed ? undefined : true}
              autoComplete="off"
              onChange={(event) => form.set('name', event.target.value)}
              onKeyDown={(event) => {
                if (event.key === 'Enter') saveAll();
              }}
            />
          </span>
        </SettingsField>
        <SettingsField
          title={translate('s1.org.tile')}
          sub={
            logoFile.error ? (
              <span className="org-logo-error" role="alert">
                {logoFile.error}
              </span>
            ) : (
              translate('s1.org.tileHint')
            )
          }
        >
          <OrgMark id={org.id} name={shownName} logo={logo} size={32} />
          {canAdmin && (
            <>
              <Button size="sm" onClick={logoFile.choose}>
                {translate(logo ? 's1.org.tileChange' : 's1.org.tilePick')}
              </Button>
              {logo && (
                <Button size="sm" variant="ghost" onClick={() => form.set('avatar_url', null)}>
                  {translate('s1.org.tileRemove')}
                </Button>
              )}
              {logoFile.field}
            </>
          )}
        </SettingsField>
        <SettingsField title={translate('s1.org.slug')} sub={translate('s1.org.slugHint')}>
          <code className="org-slug">{org.slug}</code>
        </SettingsField>
      </SettingsCard>

      <SettingsGroupHead sub={translate('s1.org.previewHint')}>
        {translate('s1.org.preview')}
      </SettingsGroupHead>
      <SettingsCard soft className="d1s-preview">
        <div className="org-preview" aria-hidden>
          <div className="d1-orgbtn">
            <OrgMark id={org.id} name={shownName} logo={logo} size={24} />
            <b title={shownName}>{shownName}</b>
            <Icon name="chevronDown" size={14} />
          </div>
        </div>
      </SettingsCard>
    </>
  );
}
