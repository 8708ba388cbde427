/*
 * Shows grouped choices in a popover at an anchor element and reports the picked one. It keeps no
 * selection of its own: the current value comes from the caller and marks the matching choice.
 * Groups without choices are left out together with their titles.
 */
import { Icon } from 'bolm-ui/icon';
import { type ReactNode, useRef } from 'react';
import { AnchoredPopover } from '@/ui/area/anchored-popover';
import { useRowFocus } from '@/ui/row-focus';

interface Choice {
  /**
   * Serves as the React key too, so it must be unique within its group.
   */
  value: string;
  label: string;
  lead?: ReactNode;
}

export interface ChoiceGroup {
  /**
   * Titles must differ between groups, since they are the keys; a group without one uses its
   * position among the groups shown.
   */
  title?: string;
  choices: Choice[];
}

interface FilterPickerProps {
  anchor: HTMLElement;
  label: string;
  width: number;
  groups: ChoiceGroup[];
  /**
   * If no choice has this value, none is marked.
   */
  value: string;
  onPick: (value: string) => void;
  onClose: () => void;
}

export function FilterPicker(props: FilterPickerProps) {
  const { anchor, label, width, groups, value, onPick, onClose } = props;
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  return (
    <AnchoredPopover anchor={anchor} label={label} width={width} onClose={onClose}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus between the choices in it */}
      <div ref={list} onKeyDown={moveFocus}>
        {groups
          .filter(({ choices }) => choices.length > 0)
          .map(({ title, choices }, i) => (
            <div key={title ?? i} className="ar-choices">
              {title && <p className="bw-menu-label">{title}</p>}
              {choices.map((choice) => (
                <button
                  key={choice.value}
                  type="button"
                  data-row
                  className="bw-menu-item"
                  aria-current={choice.value === value || undefined}
                  onClick={() => {
                    // Reports the choice before closing, also when the current one is picked
                    // again.
                    onPick(choice.value);
                    onClose();
                  }}
                >
                  {choice.lead}
                  <span className="bw-menu-text">{choice.label}</span>
                  {choice.value === value && <Icon name="check" size={14} />}
                </button>
              ))}
            </div>
          ))}
      </div>
    </AnchoredPopover>
  );
}
