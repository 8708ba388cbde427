/*
 * Provides the building blocks of a pane: sections, groups, several kinds of row, notes for empty
 * lists, and the frame around it all. The rows are thin wrappers that map their props to a
 * `ListRow` and fix its `variant`, so that callers never choose one themselves. Some blocks build
 * on others: `PaneQuiet` passes its action through `PaneAddSection` to a `PaneAddRow`, and
 * `PaneLinkRow` brings its own `PaneGroup` unless told otherwise. Nothing here holds state;
 * changes reach the caller through callbacks.
 */
import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { ListRow } from 'bolm-ui/list-row';
import { PanelFrame } from 'bolm-ui/panel-frame';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import './rows.css';

interface PaneGroupProps {
  children: ReactNode;
  label?: string;
}

/** A group of rows. Their text is aligned with the text around the group, while their backgrounds are wider. */
export const PaneGroup = (props: PaneGroupProps) => <Group {...props} className="ap-group" />;

interface PaneSectionProps {
  title: ReactNode;
  /** Controls beside the title. */
  aside?: ReactNode;
  /** The title's id, with which the content can refer to it by `aria-labelledby`. */
  id?: string;
  children: ReactNode;
}

export const PaneSection = ({ title, aside, id, children }: PaneSectionProps) => (
  <section className="ap-section">
    <Heading aside={aside} id={id}>
      {title}
    </Heading>
    {children}
  </section>
);

interface PaneChoicesProps {
  children: ReactNode;
  label: string;
}

/** Contains `ChoiceRow`s whose choice is saved immediately. */
export const PaneChoices = ({ children, label }: PaneChoicesProps) => (
  <div role="radiogroup" aria-label={label} className="ap-choices" data-choose="press">
    {children}
  </div>
);

interface PaneNavRowProps {
  icon: IconName;
  label: ReactNode;
  value?: ReactNode;
  tone?: 'err';
  onClick?: () => void;
  /** Marks the row for the product tour. */
  tour?: string;
}

/**
 * `value` is shown at the end of the row, and `tone` applies to that value, not to the label.
 */
export function PaneNavRow({ icon, label, value, tone, onClick, tour }: PaneNavRowProps) {
  return (
    <ListRow
      variant="nav"
      lead={<Icon name={icon} />}
      title={label}
      end={value}
      valueTone={tone}
      onClick={onClick}
      tour={tour}
    />
  );
}

interface PaneAddRowProps {
  children: ReactNode;
  onClick?: () => void;
  icon?: IconName;
  disabled?: boolean;
  tip?: string;
}

/**
 * The default icon also applies when a caller passes `icon={undefined}`, which `PaneQuiet` does if
 * it has none. `variant` comes after the spread props, so they can't replace it.
 */
export function PaneAddRow({ children, icon = 'plus', ...rest }: PaneAddRowProps) {
  return <ListRow {...rest} variant="add" lead={<Icon name={icon} />} title={children} />;
}

interface PaneAddSectionProps {
  children: ReactNode;
  add: ReactNode;
  onAdd: () => void;
  disabled?: boolean;
  tip?: string;
  icon?: IconName;
  after?: ReactNode;
}

/** Says that a list is empty, with a button to add to it. */
function PaneAddSection({ children, add, onAdd, after, ...row }: PaneAddSectionProps) {
  // `row` carries `disabled`, `tip` and `icon` to the button. `after` goes inside the same group,
  // so it must be content that fits below a row.
  return (
    <>
      <p className="ap-quiet">{children}</p>
      <PaneGroup>
        <PaneAddRow {...row} onClick={onAdd}>
          {add}
        </PaneAddRow>
        {after}
      </PaneGroup>
    </>
  );
}

interface PaneQuietProps {
  children: ReactNode;
  action?: ReactNode;
  onAction?: () => void;
  icon?: IconName;
}

export function PaneQuiet({ children, action, onAction, icon }: PaneQuietProps) {
  // The button needs both its text and its handler. With only one of them, the note appears alone,
  // so that there is never a button without a label or an effect.
  if (!action || !onAction) return <p className="ap-quiet">{children}</p>;
  return (
    <PaneAddSection add={action} onAdd={onAction} icon={icon}>
      {children}
    </PaneAddSection>
  );
}

interface PaneEmptyProps {
  art?: ReactNode;
  title: ReactNode;
  children?: ReactNode;
}

/**
 * `children` is tested for truth, so an empty string leaves out the paragraph. The number 0 would
 * also leave it out, but React would then print the bare 0.
 */
export function PaneEmpty({ art, title, children }: PaneEmptyProps) {
  return (
    <div className="ap-empty">
      {art}
      <b>{title}</b>
      {children && <p>{children}</p>}
    </div>
  );
}

interface PaneItemRowProps {
  lead?: ReactNode;
  title: ReactNode;
  sub?: ReactNode;
  subTone?: 'err';
  end?: ReactNode;
  onClick?: () => void;
  off?: boolean;
  current?: boolean;
  label?: string;
  tip?: string;
  line?: boolean;
}

/**
 * `line` is taken out of the props because it only selects the variant; `ListRow` doesn't receive
 * it.
 */
export const PaneItemRow = ({ line, ...row }: PaneItemRowProps) => (
  <ListRow {...row} variant={line ? 'line' : 'item'} />
);

interface SwitchRowProps {
  title: ReactNode;
  sub?: ReactNode;
  on: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
  label?: string;
  tip?: string;
}

/**
 * Controlled by the caller: `on` is passed down as it is, so the caller has to update it in
 * response to `onChange`.
 */
export const SwitchRow = (props: SwitchRowProps) => <ListRow {...props} variant="switch" />;

interface PaneLinkRowProps {
  icon: IconName;
  children: ReactNode;
  /** The name of the place that the row opens. */
  to?: ReactNode;
  onClick?: () => void;
  /** Renders only the row, without a group around it. */
  bare?: boolean;
}

export function PaneLinkRow({ icon, children, to, onClick, bare }: PaneLinkRowProps) {
  const row = (
    <ListRow
      variant="nav"
      className="ap-link"
      lead={<Icon name={icon} />}
      title={children}
      end={to}
      onClick={onClick}
    />
  );
  // `bare` is for a row that already stands in a `PaneGroup`, where another group would be nested
  // inside the first.
  return bare ? row : <PaneGroup>{row}</PaneGroup>;
}

interface PaneSheetProps {
  title?: ReactNode;
  children: ReactNode;
  /** Controls before the close button. */
  actions?: ReactNode;
  onBack?: () => void;
  backLabel?: string;
  onClose: () => void;
}

export function PaneSheet({ title, children, actions, onBack, backLabel, onClose }: PaneSheetProps) {
  // `??` replaces only a missing `backLabel`. An empty string would be passed on as the label.
  return (
    <PanelFrame
      // Empty, because the surrounding column already has a label.
      label=""
      title={title}
      actions={actions}
      onBack={onBack}
      backLabel={backLabel ?? translate('ac.back')}
      onClose={onClose}
      closeLabel={translate('ac.closeEsc')}
    >
      {children}
    </PanelFrame>
  );
}
