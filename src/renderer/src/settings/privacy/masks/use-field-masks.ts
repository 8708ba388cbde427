/*
 * Loads the masks of all modules and keeps them twice, as last saved and as edited, so that
 * unsaved changes are the difference between the two. Loading resets both, editing touches only
 * the second, and discarding copies the first over it. Saving sends each changed module
 * separately, so some can succeed while others fail and keep their edits.
 */
import { useState } from 'react';
import type { FieldMaskModule, FieldMaskOverview, FieldMaskSet } from '@/lib/records/field-masks';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useLoad } from '@/ui/use-load';
import { maskModuleName, NO_MASKS, privacyModeDiff, withFieldMaskEdits } from './masks';

type Masks = Readonly<Record<string, FieldMaskSet>>;

/** Provides an organisation's field masks, as saved and with the person's changes. */
export function useFieldMasks(orgId: string, onFailed: (modules: string[]) => void) {
  const [overview, setOverview] = useState<FieldMaskOverview | null>(null);
  const [loadError, setLoadError] = useState<unknown>();
  const [saved, setSaved] = useState<Masks>({});
  const [edited, setEdited] = useState<Masks>({});
  const [errors, setErrors] = useState<Readonly<Record<string, string>>>({});

  const { load } = useLoad(orgId, async (isLatest) => {
    // Cleared before the request, so that a retry does not keep showing the earlier error.
    setLoadError(undefined);
    try {
      const answer = await getApi()?.getFieldMaskOverview(orgId);
      if (!answer || !isLatest()) return;
      const masks = Object.fromEntries(answer.modules.map((module) => [module.module_name, module.masks]));
      setOverview(answer);
      setSaved(masks);
      setEdited(masks);
      setErrors({});
    } catch (failure) {
      if (isLatest()) setLoadError(failure);
    }
  });

  const changesOf = ({ module_name: name }: FieldMaskModule) =>
    privacyModeDiff(saved[name] ?? NO_MASKS, edited[name] ?? NO_MASKS);
  const modules = overview?.modules ?? [];

  const save = async () => {
    // A count of 0 is falsy, so unchanged modules drop out.
    const dirty = modules.filter(changesOf);
    if (dirty.length === 0) return;
    const failed: Record<string, string> = {};
    // A module's masks can only be saved as a whole. The person's changes are applied to the latest masks, so that
    // other people's changes stay.
    const current = getApi()!.getFieldMaskOverview(orgId);
    await Promise.all(
      dirty.map(async ({ module_name: name }) => {
        // The edits as they were when saving began. The state can move on while the requests run.
        const sent = edited[name]!;
        try {
          const before = saved[name] ?? NO_MASKS;
          // All modules wait for the same request, so if it fails, each of them is reported as
          // failed. A module that is absent from the answer falls back to its last saved masks.
          const now = (await current).modules.find((module) => module.module_name === name)?.masks ?? before;
          const answer = await getApi()!.setFieldMasks(orgId, name, withFieldMaskEdits(now, before, sent));
          // Modules finish in any order. Building on the latest state keeps one from overwriting
          // the entry of another.
          setSaved((now) => ({ ...now, [name]: answer }));
          // Changes made during the request remain unsaved edits.
          setEdited((now) => ({ ...now, [name]: withFieldMaskEdits(answer, sent, now[name]!) }));
        } catch (failure) {
          // Caught for each module, so that one failure does not end the wait for the others.
          failed[name] = errorText(failure);
        }
      }),
    );
    // Replaces all earlier errors, including those of modules that have now been saved.
    setErrors(failed);
    const names = Object.keys(failed);
    if (names.length === 0) return;
    onFailed(names);
    const lines = dirty
      .filter((module) => names.includes(module.module_name))
      .map((module) =>
        translate('fm.saveFailedIn', { module: maskModuleName(module), error: failed[module.module_name] }),
      );
    // Lets the caller of `save` know that something is still unsaved.
    throw new Error(lines.join(' · '));
  };

  return {
    overview,
    loadError,
    load,
    saved,
    errors,
    changesOf,
    count: modules.reduce((sum, module) => sum + changesOf(module), 0),
    masksOf: ({ module_name: name }: FieldMaskModule) => edited[name] ?? NO_MASKS,
    setMasks: (name: string, masks: FieldMaskSet) => setEdited((now) => ({ ...now, [name]: masks })),
    clearError: (name: string) => setErrors(({ [name]: _gone, ...others }) => others),
    save,
    discard: () => {
      // Modules that a partly failed save did store keep their new masks, since `saved` already
      // holds them.
      setEdited(saved);
      setErrors({});
    },
  };
}
