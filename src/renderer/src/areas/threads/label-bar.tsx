/*
 * Shows the label filter above the threads as a row of chips: one that opens the dialog, one for
 * each picked label, and in the wide layout some frequent labels to add. It holds no state of its
 * own. A click on a label chip hands a complete new selection to `pickThreadLabels`, and the chips
 * change when `picked` comes back as a prop.
 */
import { Icon } from 'bolm-ui/icon';
import { Tooltip } from 'bolm-ui/tooltip';
import type { LabelInfo } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { pickThreadLabels } from '@/store/inbox/labels';

const TOP_LABELS = 5;

const isSame = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

interface LabelBarProps {
  labels: LabelInfo[];
  picked: string[];
  wide: boolean;
  /** Opens the dialog with all labels. */
  onChoose: () => void;
}

export function LabelBar({ labels, picked, wide, onChoose }: LabelBarProps) {
  const all = translate(wide ? 'art.labelsAll' : 'art.labelsShort');
  // Picked labels are dropped before the cut, so the row stays full: with the two most used labels
  // picked, ranks three to seven are offered. Case is ignored here, or a picked `bug` would leave
  // `Bug` on offer.
  const top = wide
    ? labels
        .filter(({ label }) => !picked.some((pick) => isSame(pick, label)))
        .toSorted((a, b) => b.count - a.count)
        .slice(0, TOP_LABELS)
    : [];
  return (
    <fieldset className="ar-part thr-labels" aria-label={translate('art.labelsBar')}>
      <button type="button" className="ar-fchip" aria-haspopup="dialog" onClick={onChoose}>
        <Icon name="tag" size={13} />
        {picked.length > 0 ? translate('art.labelsN', { n: picked.length }) : all}
      </button>
      {picked.map((label) => {
        // Serves as tooltip and accessible name, since the visible text is just the label and
        // doesn't say that a click removes it.
        const name = translate('labels.removeOne', { label });
        return (
          <Tooltip key={label} label={name}>
            <button
              type="button"
              className="ar-fchip"
              data-on
              aria-label={name}
              onClick={() => pickThreadLabels(picked.filter((pick) => pick !== label))}
            >
              {label}
              <Icon name="x" size={12} />
            </button>
          </Tooltip>
        );
      })}
      {top.map(({ label, count }) => (
        <Tooltip key={label} label={translate('art.labelAdd', { label })}>
          <button type="button" className="ar-fchip" onClick={() => pickThreadLabels([...picked, label])}>
            {label} <span className="ar-count">{count}</span>
          </button>
        </Tooltip>
      ))}
    </fieldset>
  );
}
