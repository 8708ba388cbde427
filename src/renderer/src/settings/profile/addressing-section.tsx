/*
 * Lets a person edit their handle and grammatical gender as one section of a shared save bar. The
 * saved values come from the person's own record, usePatchForm holds the edits on top of them, and
 * the section passes its change count, validity, save and discard functions to the bar. Pressing
 * Enter in the handle field saves through the same bar, so there is no separate save path.
 */
import { Select } from 'bolm-ui/select';
import { translate } from '@/lib/texts/translate';
import { saveMyGender, saveMyHandle } from '@/store/agents/humans';
import { correctTyping } from '@/ui/correct-typing';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { usePatchForm } from '@/ui/save/patch-form';
import { useSaveAll, useSaveBarSection } from '@/ui/save/save-bar-section';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { cleanHandle, HANDLE_MAX, handleError } from './handle';

/**
 * 'none' exists only on this side: a missing gender is shown as 'none', and saving turns it back
 * into null.
 */
const GENDERS = ['none', 'female', 'male', 'diverse'] as const;

/** Edits how agents address the person. */
export function AddressingSection() {
  const { me } = useHumansIndex();
  const { bySlug } = useAgentsIndex();
  const saveAll = useSaveAll();
  // Until the person's record is there, both values fall back to their empty forms, and the gender
  // select stays disabled.
  const saved = { handle: me?.handle ?? '', gender: me?.gender ?? 'none' };
  const form = usePatchForm(saved);
  const { handle, gender } = form.value ?? saved;

  // Handles and agent slugs must not clash, so the slugs are passed in. An empty handle gives no
  // error here; the section's valid flag deals with that case. With "mia" saved and the field
  // cleared, error is null but valid is false.
  const error = handleError(handle, new Set(bySlug.keys()));
  useSaveBarSection({
    id: 'profile',
    label: translate('me.title'),
    count: form.count,
    // A handle can be changed, but not removed.
    valid: !error && (handle !== '' || saved.handle === ''),
    value: handle,
    save: async () => {
      // The patch is taken once, before the first request, so the value that is sent is also the
      // one reported as stored, even if the person goes on typing.
      const { patch, stored } = form;
      if (patch.handle !== undefined) {
        await saveMyHandle(patch.handle);
        // Each field is reported as stored right after its own request. If the gender request then
        // fails, the handle has already been recorded as saved.
        stored({ handle: patch.handle });
      }
      if (patch.gender !== undefined) {
        await saveMyGender(patch.gender === 'none' ? null : patch.gender);
        stored({ gender: patch.gender });
      }
    },
    discard: form.reset,
  });

  // While the field is empty, the hint keeps showing the saved handle. Without a saved handle it
  // says that there is none, even while the first one is being typed.
  const hint = saved.handle
    ? translate('s1.acc.handleHint', { handle: handle || saved.handle })
    : translate('handle.none');
  return (
    <>
      <SettingsGroupHead sub={translate('s1.acc.callYouSub')}>
        {translate('s1.acc.callYou')}
      </SettingsGroupHead>
      <SettingsCard>
        <SettingsField
          title={translate('handle.field')}
          htmlFor="bolm-handle"
          sub={
            <span id="bolm-handle-note" className="handle-note" role={error ? 'alert' : undefined}>
              {error ? translate(error, { handle }) : hint}
            </span>
          }
        >
          <span className="bw-input-wrap handle-field" data-size="sm" data-invalid={error ? '' : undefined}>
            <span aria-hidden>@</span>
            <input
              id="bolm-handle"
              className="bw-input"
              data-mono
              value={handle}
              maxLength={HANDLE_MAX}
              placeholder={translate('handle.placeholder')}
              aria-describedby="bolm-handle-note"
              aria-invalid={error ? true : undefined}
              spellCheck={false}
              autoComplete="off"
              {...correctTyping(cleanHandle, (next) => form.set('handle', next))}
              onKeyDown={(event) => event.key === 'Enter' && saveAll()}
            />
          </span>
        </SettingsField>
        <SettingsField title={translate('gender.field')} sub={translate('s1.acc.genderHint')}>
          <Select
            size="sm"
            name={translate('gender.field')}
            value={gender}
            disabled={!me}
            options={GENDERS.map((value) => ({ value, label: translate(`gender.${value}`) }))}
            onChange={(value) => form.set('gender', value)}
          />
        </SettingsField>
      </SettingsCard>
    </>
  );
}
