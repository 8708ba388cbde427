/*
 * Edits the handle and gender of the current person. Both are kept as local drafts and compared
 * with the stored values, and the number of differences goes to the save bar, which calls back to
 * save or discard. When a stored value changes, its draft follows. Typed text passes through
 * `cleanHandle` before it becomes the draft.
 */
import { Select } from 'bolm-ui/select';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { saveMyGender, saveMyHandle } from '@/store/humans';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { cleanHandle, HANDLE_MAX, handleError } from './handle';
import { useSaveAll, useSaveBarSection } from './save-bar';

const GENDERS = ['none', 'female', 'male', 'diverse'] as const;

/** How agents call the person. */
export function AddressingSection() {
  const { me } = useHumansIndex();
  const { bySlug } = useAgentsIndex();
  const saveAll = useSaveAll();
  // Missing values fall back to what the form itself uses for unset, so a person who has set
  // nothing starts with a count of 0.
  const saved = { handle: me?.handle ?? '', gender: me?.gender ?? 'none' };
  const [handle, setHandle] = useState(saved.handle);
  const [gender, setGender] = useState(saved.gender);
  // `useState` reads its argument only for the first render, so later stored values have to be
  // copied over. Each effect depends on its own field: a newly stored handle leaves an unsaved
  // gender alone.
  useEffect(() => setHandle(saved.handle), [saved.handle]);
  useEffect(() => setGender(saved.gender), [saved.gender]);

  const newHandle = handle !== saved.handle;
  const newGender = gender !== saved.gender;
  const error = handleError(handle, new Set(bySlug.keys()));
  useSaveBarSection({
    id: 'profile',
    label: translate('me.title'),
    count: Number(newHandle) + Number(newGender),
    // A handle can be changed, not given up.
    valid: !error && (!newHandle || handle !== ''),
    // Sends only what changed, the handle first. If saving the handle fails, the gender is not
    // sent. The form's `none` is stored as null, the reverse of the fallback used when reading.
    save: async () => {
      if (newHandle) await saveMyHandle(handle);
      if (newGender) await saveMyGender(gender === 'none' ? null : gender);
    },
    discard: () => {
      setHandle(saved.handle);
      setGender(saved.gender);
    },
  });

  // Without a stored handle the hint keeps saying so, even while one is typed. With `mia` stored,
  // typing `mi` shows `mi`, and an emptied field shows `mia` again, unless an error takes the
  // hint's place.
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
          <span className="bw-input-wrap handle-field" data-invalid={error ? '' : undefined}>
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
              onChange={(event) => setHandle(cleanHandle(event.target.value))}
              onKeyDown={(event) => event.key === 'Enter' && saveAll()}
            />
          </span>
        </SettingsField>
        <SettingsField title={translate('gender.field')} sub={translate('s1.acc.genderHint')}>
          <Select
            name={translate('gender.field')}
            value={gender}
            disabled={!me}
            options={GENDERS.map((value) => ({ value, label: translate(`gender.${value}`) }))}
            onChange={setGender}
          />
        </SettingsField>
      </SettingsCard>
    </>
  );
}
