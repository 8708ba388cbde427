/*
 * Lays out the head of an area: the title with its count, then extra controls, search, menu and
 * plus button, and an optional part below. The caller owns the search text; the header passes
 * changes on and shows the value it gets back. If there is a search, Command+F or Control+F leads
 * to its field through a window listener that lasts as long as the header is mounted.
 */
import { Kbd } from 'bolm-ui/kbd';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { SearchField } from 'bolm-ui/search-field';
import { Tooltip } from 'bolm-ui/tooltip';
import { type ReactNode, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { latinKey } from '../latin-key';
import { shortcutLabel } from '../platform';
import { AreaIconButton } from './area-icon-button';
import './texts';

interface AreaHeaderProps {
  title: string;
  titleTip?: string;
  /**
   * A count of 0 is shown; without a count, the number is left out.
   */
  count?: number;
  search?: { value: string; placeholder: string; onChange: (value: string) => void; onEnter?: () => void };
  plus?: { label: string; onClick: () => void; tour?: string };
  extra?: ReactNode;
  menu?: ReactNode;
  below?: ReactNode;
  /** `below` contains an element with the class `ar-part`. */
  parted?: boolean;
  tour?: string;
}

/** Calls `focusField` on Command+F or Control+F, unless a dialog is open. */
function useFindKey(focusField: (() => void) | null) {
  const latest = useRef(focusField);
  // The listener below is added only once, so it reads the newest callback from this ref. With
  // `focusField` used directly, it would keep the one from the first render.
  latest.current = focusField;
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey) || event.shiftKey || event.altKey) return;
      // Without a search, the key press keeps its default action, as it does while a dialog is
      // open.
      if (latinKey(event) !== 'f' || !latest.current) return;
      if (isDialogOpen()) return;
      event.preventDefault();
      latest.current();
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}

export function AreaHeader(props: AreaHeaderProps) {
  const { title, titleTip, count, search, plus, extra, menu, below, parted, tour } = props;
  const field = useRef<HTMLInputElement>(null);
  // The hook is called even without a search, because hooks can't be conditional; null turns the
  // shortcut off.
  useFindKey(
    search
      ? () => {
          field.current?.focus();
          // Selects the old search text, so that typing replaces it.
          field.current?.select();
        }
      : null,
  );
  const heading = <h1 className="ar-title">{title}</h1>;
  return (
    <header className="ar-head" data-tour={tour}>
      <div className="ar-head-line">
        {titleTip ? (
          <Tooltip label={titleTip} side="bottom" align="start">
            {heading}
          </Tooltip>
        ) : (
          heading
        )}
        {count !== undefined && <span className="ar-count">{count}</span>}
        <div className="ar-head-end">
          {extra}
          {search && (
            <SearchField
              value={search.value}
              placeholder={search.placeholder}
              onChange={(value) => {
                // Scrolls the page's lists to their start, so that the first match is visible.
                const lists = field.current
                  ?.closest('.ar-view')
                  ?.querySelectorAll('.ar-body, .ar-body .bw-scroll');
                // Reaches the lists through the nearest `.ar-view` around the field. Outside of
                // one, nothing scrolls, but the change is still passed on.
                lists?.forEach((list) => void list.scrollTo(0, 0));
                search.onChange(value);
              }}
              onKeyDown={(event) => {
                // Enter does nothing unless the caller has given `onEnter`.
                if (event.key === 'Enter') search.onEnter?.();
              }}
              ref={field}
              className="ar-find"
              clearLabel={translate('ar.searchClear')}
              end={<Kbd>{shortcutLabel('⌘F')}</Kbd>}
            />
          )}
          {menu}
          {plus && (
            <AreaIconButton icon="plus" label={plus.label} data-tour={plus.tour} onClick={plus.onClick} />
          )}
        </div>
      </div>
      {below && (
        <div className="ar-below" data-parted={parted || undefined}>
          {below}
        </div>
      )}
    </header>
  );
}
