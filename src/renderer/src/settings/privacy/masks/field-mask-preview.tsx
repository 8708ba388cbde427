/*
 * Asks the API how the module's example event looks under the current masks and lists the values,
 * with the original beside each changed one. A change of masks, module or organisation starts a
 * new wait and drops what is still pending, so only the answer to the latest state is shown. By
 * default the list holds just the changed values, and a button reveals the rest.
 */
import { Button } from 'bolm-ui/button';
import { Skeleton } from 'bolm-ui/skeleton';
import { useEffect, useState } from 'react';
import type { MaskPreview } from '@/lib/api/privacy';
import type { FieldMaskModule, FieldMaskSet, MaskField } from '@/lib/records/field-masks';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ErrorHint } from '@/ui/error-banner';
import { errorText } from '@/ui/errors';
import { eventName, fieldLabel, fieldPathLabel } from './masks';
import { compareSamples, pathIndexSuffix, sampleValueText } from './sample';

/**
 * Changes that follow each other faster than this lead to a single request.
 */
const WAIT_MS = 250;

interface FieldMaskPreviewProps {
  orgId: string;
  module: FieldMaskModule;
  /** The masks including unsaved changes. */
  masks: FieldMaskSet;
  /**
   * Serves only to look up labels, so it should hold all rows and not just those that match a
   * search.
   */
  rows: readonly MaskField[];
  placeholder: string;
}

const protectedValuesText = (n: number): string =>
  n === 0 ? translate('fm.previewNone') : translate('fm.previewChanged', { n });

/** Shows an example event as an agent would receive it. */
export function FieldMaskPreview({ orgId, module, masks, rows, placeholder }: FieldMaskPreviewProps) {
  const { module_name: name } = module;
  const [preview, setPreview] = useState<MaskPreview | null>(null);
  const [error, setError] = useState('');
  const [showsAll, setShowsAll] = useState(false);
  // A string compares by content, so a new `masks` object with the same paths does not start the
  // effect again. Sorting makes `['b', 'a']` and `['a', 'b']` give the same key.
  const key = JSON.stringify([masks.redact.toSorted(), masks.pseudonymize.toSorted()]);
  useEffect(() => {
    // Each run of the effect has its own flag. Clearing the timer cannot stop a request that is
    // already under way, so the cleanup also lowers the flag.
    let isLatest = true;
    const timer = setTimeout(async () => {
      const [redact, pseudonymize] = JSON.parse(key) as [string[], string[]];
      try {
        const answer = await getApi()?.previewFieldMasks(orgId, name, { redact, pseudonymize });
        if (!answer || !isLatest) return;
        setPreview(answer);
        setError('');
      } catch (failure) {
        // A late failure must not cover the result of newer masks.
        if (isLatest) setError(errorText(failure));
      }
    }, WAIT_MS);
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [orgId, name, key]);

  const values = preview ? compareSamples(preview.original, preview.payload) : [];
  const changed = values.filter((value) => value.changed);
  // Rows name list items with `[*]`, so the lookup uses the starred path. `tags[1]` gets the label
  // of `tags[*]` followed by ` 2`. An index further inside, as in `to[0].email`, adds no number,
  // and only the full path in the title tells such items apart.
  const nameOf = (path: string, starPath: string) => {
    const row = rows.find((each) => each.path === starPath);
    return (row ? fieldLabel(row) : fieldPathLabel(starPath)) + pathIndexSuffix(path);
  };
  return (
    <section className="mask-preview" aria-label={translate('fm.preview')}>
      <div className="mask-preview-head">
        <b>{translate('fm.preview')}</b>
        {preview && !error && <span>{protectedValuesText(changed.length)}</span>}
      </div>
      <p className="mask-note">
        {[translate('fm.previewHint'), eventName(module)].filter(Boolean).join(' · ')}
      </p>
      {error && <ErrorHint>{translate('fm.previewFailed', { error })}</ErrorHint>}
      {!preview && !error && <Skeleton h={60} r={8} />}
      {/* Hidden after a failure, because the last result belongs to other masks. */}
      {preview && !error && (
        <dl className="mask-values">
          {(showsAll ? values : changed).map(({ path, starPath, value, before, changed: isChanged }) => (
            <div key={path}>
              <dt title={path}>{nameOf(path, starPath)}</dt>
              <dd>
                {isChanged ? (
                  <>
                    <code data-mode={value === placeholder ? 'redact' : 'pseudonymize'}>
                      {sampleValueText(value)}
                    </code>{' '}
                    <s>{sampleValueText(before)}</s>
                  </>
                ) : (
                  sampleValueText(value)
                )}
              </dd>
            </div>
          ))}
        </dl>
      )}
      {preview && !error && changed.length < values.length && (
        <Button size="sm" variant="ghost" onClick={() => setShowsAll(!showsAll)}>
          {translate(showsAll ? 'fm.previewShowLess' : 'fm.previewShowAll')}
        </Button>
      )}
    </section>
  );
}
