/*
 * Draws the labels that match the search as options with check boxes. Pointer and arrow keys move
 * the same `active` index, and a click toggles the label under it. Each option's id is made of the
 * list's id and its position, which is how the search field refers to the active one.
 */
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { labelUsageText } from '../label-stats';
import { type LabelsModel, sameLabel } from './use-labels-dialog';

/** The search field keeps the focus and handles the keys for this list. */
export const FilterList = ({ dialog, id }: { dialog: LabelsModel; id: string }) => (
  <div id={id} role="listbox" aria-multiselectable aria-label={translate('labels.title')} tabIndex={-1}>
    {dialog.hits.map((info, i) => {
      const on = dialog.picks.some((pick) => sameLabel(pick, info.label));
      // Mouse down is cancelled because it would take the focus from the search field.
      // `data-active` becomes undefined rather than false, since React would write out false and
      // leave the attribute present.
      return (
        // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the search field has the focus and the keys
        <div
          key={info.label}
          id={`${id}-${i}`}
          role="option"
          aria-selected={on}
          className="lab-row"
          data-active={i === dialog.active || undefined}
          onPointerMove={() => dialog.setActive(i)}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => dialog.togglePick(info.label)}
        >
          <span className="bw-check-box" data-state={on ? 'checked' : 'unchecked'}>
            {on && <Icon name="check" size={12} />}
          </span>
          <span className="lab-name">{info.label}</span>
          <small>{labelUsageText(info)}</small>
        </div>
      );
    })}
  </div>
);
