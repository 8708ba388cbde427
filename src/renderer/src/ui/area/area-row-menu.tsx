import { Menu } from 'bolm-ui/menu';
import { type ReactNode, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { AreaIconButton } from './area-icon-button';

/** The "more" menu among the controls of an `AreaRow`. */
export function AreaRowMenu({ children }: { children: ReactNode }) {
  const place = useRef<HTMLSpanElement>(null);
  return (
    <span ref={place}>
      <Menu
        align="end"
        // The row gets the focus back, because the button is hidden while the focus is outside the row.
        takeFocus={() => place.current?.closest('.ar-row')?.querySelector<HTMLElement>('[data-row]')?.focus()}
        trigger={<AreaIconButton sm icon="more" label={translate('ar.more')} />}
      >
        {children}
      </Menu>
    </span>
  );
}
