/*
 * Lets the person choose the label that will remain after a merge, and starts the merge. Source,
 * target and search are kept together in the model's merging state, so the body and the foot work
 * on the same choice and going back drops all of it. The body only changes that state; the store
 * is first called by the main button in the foot.
 */
import { Button } from 'bolm-ui/button';
import { ChoiceRow } from 'bolm-ui/choice-row';
import { SearchField } from 'bolm-ui/search-field';
import { useLayoutEffect, useRef } from 'react';
import type { LabelInfo } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { AreaEmptyLine } from '@/ui/area/area-lines';
import { typesetText } from '@/ui/typeset-text';
import { labelUsageText, labelWeight, searchLabels, sortLabelStats, threadCountText } from '../label-stats';
import { type LabelsModel, type Merging, sameLabel } from './use-labels-dialog';

interface MergeProps {
  merging: Merging;
  dialog: LabelsModel;
}

/**
 * Searching and choosing change separate fields of the merging state, so a chosen target stays
 * chosen when a later search hides its row.
 */
export function MergeBody({ merging: { source, target, search }, dialog }: MergeProps) {
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => field.current?.focus(), []);
  const others = sortLabelStats(dialog.labels, 'count').filter(({ label }) => !sameLabel(label, source));
  const candidates = searchLabels(others, search);
  const choose = ({ label }: LabelInfo) => dialog.changeMerging({ target: label });
  return (
    <>
      <p className="lab-lead">{translate('art.l.mergeLead', { label: source })}</p>
      <SearchField
        ref={field}
        value={search}
        onChange={(text) => dialog.changeMerging({ search: text })}
        placeholder={translate('art.l.mergeSearch')}
        onKeyDown={(event) => {
          // Enter chooses the first candidate but doesn't start the merge. Without candidates it
          // does nothing.
          if (event.key === 'Enter' && candidates[0]) choose(candidates[0]);
        }}
      />
      {candidates.length === 0 && <AreaEmptyLine>{translate('art.l.mergeNone')}</AreaEmptyLine>}
      <div role="radiogroup" aria-label={translate('labels.mergeKeep')} className="lab-choices">
        {candidates.map((info) => (
          <ChoiceRow
            key={info.label}
            compact
            title={info.label}
            sub={labelUsageText(info)}
            on={sameLabel(info.label, target)}
            onClick={() => choose(info)}
          />
        ))}
      </div>
    </>
  );
}

export function MergeFoot({ merging: { source, target }, dialog }: MergeProps) {
  // Adds the weights of both labels, so 5 and 2 give a preview of 7. While no target is chosen
  // only the source matches, and the preview stays hidden.
  const weight = sortLabelStats(dialog.labels, 'count')
    .filter(({ label }) => sameLabel(label, source) || sameLabel(label, target))
    .reduce((sum, info) => sum + labelWeight(info), 0);
  return (
    <>
      {target !== null && (
        <span className="lab-foot-note">
          {typesetText(translate('labels.mergePreview', { threads: threadCountText(weight), label: target }))}
        </span>
      )}
      <Button disabled={dialog.busy} onClick={dialog.stopMerging}>
        {translate('labels.mergeBack')}
      </Button>
      <Button
        variant="primary"
        loading={dialog.busy}
        disabled={target === null}
        onClick={() => target !== null && void dialog.merge([source, target], target)}
      >
        {translate('labels.mergeDo')}
      </Button>
    </>
  );
}
