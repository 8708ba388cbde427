/*
 * Supplies the building blocks of a settings page: headings, cards, rows, an empty text and a row
 * menu. They hold no state and map their props to library components with fixed looks and class
 * names. Cards are meant to be filled through children, while fields, lines and add rows are
 * variants of the same ListRow. Both headings share Count, which shows nothing for zero or a
 * missing number.
 */
import { cx } from 'bolm-ui/cx';
import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon, iconOr } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import type { IconName } from 'bolm-ui/icon-names';
import { ListRow } from 'bolm-ui/list-row';
import { Menu } from 'bolm-ui/menu';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import './rows.css';

/** The number of items below a heading. Hidden if there are none. */
const Count = ({ n }: { n: number | undefined }) => (n ? <small className="d1s-count">{n}</small> : null);

interface SettingsPageHeadProps {
  title: ReactNode;
  count?: number;
  sub?: ReactNode;
  /** Entries of the menu beside the title. */
  menu?: ReactNode;
  menuLabel?: string;
  end?: ReactNode;
}

export function SettingsPageHead({ title, count, sub, menu, menuLabel, end }: SettingsPageHeadProps) {
  // Without a menu this is the empty value itself, so the check below can tell that there is
  // nothing to show. The label falls back to the general text if it is null or undefined, but not
  // if it is empty.
  const more = menu && (
    <Menu
      align="end"
      className="d1-ctx"
      trigger={<IconButton icon="more" className="d1s-more-btn" label={menuLabel ?? translate('s1.more')} />}
    >
      {menu}
    </Menu>
  );
  // A fragment counts as content even if both parts are empty, so it is built only when at least
  // one of them exists.
  const aside = (end || more) && (
    <>
      {end}
      {more}
    </>
  );
  return (
    <Heading level="page" className="d1s-head" intro={sub} aside={aside}>
      {title}
      <Count n={count} />
    </Heading>
  );
}

interface SettingsGroupHeadProps {
  children: ReactNode;
  count?: number;
  sub?: ReactNode;
  end?: ReactNode;
  id?: string;
}

export function SettingsGroupHead({ children, count, sub, end, id }: SettingsGroupHeadProps) {
  return (
    <Heading className="d1s-h3" intro={sub} aside={end} id={id}>
      {children}
      <Count n={count} />
    </Heading>
  );
}

interface SettingsCardProps {
  children: ReactNode;
  soft?: boolean;
  className?: string;
}

/**
 * The class name is split at spaces to compare whole names: "d1s-preview wide" removes the
 * dividing lines, "d1s-preview-wide" doesn't. Without a class name the lines stay.
 */
export function SettingsCard({ children, soft, className }: SettingsCardProps) {
  return (
    <Group
      look="card"
      // No dividing lines in a card that shows an example of the interface, because they would cross it.
      divided={!className?.split(/\s+/).includes('d1s-preview')}
      className={cx('d1s-group', soft && 'd1s-group--soft', className)}
    >
      {children}
    </Group>
  );
}

interface SettingsFieldProps {
  title: ReactNode;
  sub?: ReactNode;
  /** The id of the control, for which the title becomes the label. */
  htmlFor?: string;
  children?: ReactNode;
}

/**
 * The control goes to the end of the row and must carry the id given as htmlFor, or the label
 * points to nothing.
 */
export function SettingsField({ title, sub, htmlFor, children }: SettingsFieldProps) {
  return (
    <ListRow
      variant="field"
      look="card"
      className="d1s-field"
      title={title}
      sub={sub}
      htmlFor={htmlFor}
      end={children}
    />
  );
}

interface SettingsLineProps {
  /** The name of an icon, which is shown in a tile, or any node. */
  lead?: ReactNode;
  title: ReactNode;
  sub?: ReactNode;
  end?: ReactNode;
  current?: boolean;
  /** Greyed out, because it is switched off. */
  off?: boolean;
}

/**
 * A string that isn't empty is looked up by iconOr and put in a tile. Elements and empty values
 * are passed on as they are, so an empty string creates no empty tile.
 */
export function SettingsLine({ lead, ...row }: SettingsLineProps) {
  return (
    <ListRow
      {...row}
      variant="item"
      look="card"
      className="d1s-line"
      lead={
        typeof lead === 'string' && lead ? <span className="d1s-ic bw-lr-tile">{iconOr(lead)}</span> : lead
      }
    />
  );
}

interface SettingsAddRowProps {
  children: ReactNode;
  onClick?: () => void;
  icon?: IconName;
  disabled?: boolean;
}

export function SettingsAddRow({ children, onClick, icon = 'plus', disabled }: SettingsAddRowProps) {
  return (
    <ListRow
      variant="add"
      look="card"
      title={children}
      lead={<Icon name={icon} />}
      onClick={onClick}
      disabled={disabled}
    />
  );
}

interface SettingsEmptyProps {
  children: ReactNode;
  action?: string;
  onAction?: () => void;
}

/**
 * The button needs both its text and its handler; with only one of them the plain text remains.
 * The explicit space is required because JSX drops the line break between the text and the button.
 */
export function SettingsEmpty({ children, action, onAction }: SettingsEmptyProps) {
  return (
    <p className="d1s-empty">
      {children}
      {action && onAction && (
        <>
          {' '}
          <button type="button" onClick={onAction}>
            {action}
          </button>
        </>
      )}
    </p>
  );
}

export const SettingsNote = ({ children }: { children: ReactNode }) => <p className="d1s-note">{children}</p>;

/** The "more" menu at the end of a row; `children` are menu items. */
export function SettingsRowMenu({ label, children }: { label: string; children: ReactNode }) {
  return (
    <span className="d1s-rowmore">
      <Menu
        align="end"
        className="d1-ctx"
        trigger={<IconButton size="sm" icon="more" label={label} data-row />}
      >
        {children}
      </Menu>
    </span>
  );
}
