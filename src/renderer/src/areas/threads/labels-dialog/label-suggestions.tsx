/*
 * Shows the groups of similar labels, each with a button that merges them into the group's target.
 * The groups and the merge come from the dialog's model; the only state here is whether the full
 * list was asked for. Rows are keyed by the labels in a group, so a row keeps its identity when
 * the order of the groups changes.
 */
import { Button } from 'bolm-ui/button';
import { Fragment, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { typesetText } from '@/ui/typeset-text';
import { type LabelGroup, labelGroupKey } from '../label-groups';
import { labelWeight, threadCountText } from '../label-stats';
import type { LabelsModel } from './use-labels-dialog';

const FIRST_GROUPS = 3;

function Suggestion({ group, dialog }: { group: LabelGroup; dialog: LabelsModel }) {
  const { members, target, reason } = group;
  // Includes the target, so `merge` receives it among the names as well as separately.
  const names = members.map(({ label }) => label);
  // Adds up the weights of the labels: 4 and 3 give 7. A label without a thread count contributes
  // its number of messages.
  const threads = members.reduce((sum, member) => sum + labelWeight(member), 0);
  // With three names, a comma goes before the second and the word for "and" before the last.
  // `busy` belongs to the whole dialog, so one running action marks the buttons of all suggestions
  // as loading.
  return (
    <li
      className="lab-group"
      aria-label={translate('labels.mergeGroupLabel', { labels: names.join(', '), label: target })}
    >
      <div>
        {names.map((name, i) => (
          <Fragment key={name}>
            {i > 0 && (i === names.length - 1 ? translate('art.l.and') : ', ')}
            <b>{name}</b>
          </Fragment>
        ))}
        <small>{typesetText(`${translate(`labels.reason.${reason}`)} · ${threadCountText(threads)}`)}</small>
      </div>
      <Button size="sm" loading={dialog.busy} onClick={() => void dialog.merge(names, target)}>
        {translate('art.l.mergeInto', { label: target })}
      </Button>
    </li>
  );
}

/** Suggests merging labels that seem to mean the same. */
export function LabelSuggestions({ dialog }: { dialog: LabelsModel }) {
  const { groups, search } = dialog;
  const [all, setAll] = useState(false);
  // A search lifts the limit, so no match stays hidden behind the button. Otherwise five groups
  // give three shown and two hidden.
  const shown = all || search ? groups : groups.slice(0, FIRST_GROUPS);
  const hidden = groups.length - shown.length;
  return (
    <>
      <AreaSectionHead n={groups.length}>{translate('labels.same')}</AreaSectionHead>
      <ul className="lab-groups">
        {shown.map((group) => (
          <Suggestion key={labelGroupKey(group)} group={group} dialog={dialog} />
        ))}
      </ul>
      {hidden > 0 && (
        <p className="ar-empty-line">
          <button type="button" className="ar-inline" onClick={() => setAll(true)}>
            {translate('ar.moreN', { n: hidden })}
          </button>
        </p>
      )}
    </>
  );
}
