import { DropdownMenu as Radix } from 'radix-ui';
import { type ReactElement, type ReactNode, type Ref, useRef } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';
import type { IconName } from './icon-names';
import { Kbd } from './kbd';
import { noteMenuPoint, useReturnFocus } from './return-focus';

interface SurfaceProps {
  children: ReactNode;
  align?: 'start' | 'center' | 'end';
  side?: 'top' | 'right' | 'bottom' | 'left';
  className?: string;
  /** Accessible name. Without it, the menu has the name of its trigger. */
  label?: string;
}

interface FocusProps {
  /** Called when the menu opens, before it takes the focus. */
  opened: Ref<HTMLDivElement>;
  onCloseAutoFocus: (event: Event) => void;
}

function Surface(props: SurfaceProps & FocusProps) {
  const { children, align = 'start', side, className, label, opened, onCloseAutoFocus } = props;
  return (
    <Radix.Portal>
      <Radix.Content
        ref={opened}
        className={cx('bw-popover bw-menu', className)}
        align={align}
        side={side}
        sideOffset={6}
        collisionPadding={8}
        onCloseAutoFocus={onCloseAutoFocus}
        {...(label ? { 'aria-label': label, 'aria-labelledby': undefined } : null)}
      >
        {children}
      </Radix.Content>
    </Radix.Portal>
  );
}

interface MenuProps extends SurfaceProps {
  /** The button that opens the menu. */
  trigger: ReactElement;
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  /** Sets the focus after the menu has closed. By default, the trigger gets it back. */
  takeFocus?: () => void;
}

export function Menu({ trigger, open, onOpenChange, takeFocus, ...surface }: MenuProps) {
  const button = useRef<HTMLButtonElement>(null);
  const { remember, onCloseAutoFocus } = useReturnFocus({ to: button, takeFocus });
  return (
    <Radix.Root open={open} onOpenChange={onOpenChange} modal={false}>
      <Radix.Trigger asChild ref={button}>
        {trigger}
      </Radix.Trigger>
      <Surface {...surface} opened={remember} onCloseAutoFocus={onCloseAutoFocus} />
    </Radix.Root>
  );
}

interface MenuAtProps extends Omit<SurfaceProps, 'align' | 'side'> {
  /** The position of the right click, in window coordinates. */
  x: number;
  y: number;
  onClose: () => void;
}

/** A context menu. It is open as long as it is rendered. */
export function MenuAt({ x, y, onClose, ...surface }: MenuAtProps) {
  const { remember, onCloseAutoFocus } = useReturnFocus();
  return (
    <Radix.Root open onOpenChange={(open) => open || onClose()} modal={false}>
      {/* In a portal, because some ancestors would change what `position: fixed` refers to. */}
      <Radix.Portal>
        <Radix.Trigger asChild>
          <span
            ref={noteMenuPoint}
            className="bw-menu-point"
            style={{ left: x, top: y }}
            aria-hidden
            tabIndex={-1}
          />
        </Radix.Trigger>
      </Radix.Portal>
      <Surface
        align="start"
        side="bottom"
        {...surface}
        opened={remember}
        onCloseAutoFocus={onCloseAutoFocus}
      />
    </Radix.Root>
  );
}

interface MenuItemProps {
  children: ReactNode;
  onSelect?: (event: Event) => void;
  icon?: IconProps['name'];
  /** Shown instead of the icon, such as an avatar or a logo. */
  lead?: ReactNode;
  sub?: ReactNode;
  shortcut?: string;
  tone?: 'danger';
  disabled?: boolean;
}

function ItemBody({ icon, lead, children, sub, shortcut }: MenuItemProps) {
  return (
    <>
      {lead ?? (icon && <Icon name={icon} />)}
      <span className="bw-menu-text">
        {children}
        {sub && <span className="bw-menu-sub">{sub}</span>}
      </span>
      {shortcut && <Kbd>{shortcut}</Kbd>}
    </>
  );
}

export function MenuItem(props: MenuItemProps) {
  return (
    <Radix.Item
      className="bw-menu-item"
      data-tone={props.tone}
      disabled={props.disabled}
      onSelect={props.onSelect}
    >
      <ItemBody {...props} />
    </Radix.Item>
  );
}

interface MenuCheckItemProps extends Omit<MenuItemProps, 'tone'> {
  on: boolean;
  /** `choice`: one of several options. `check`: switched on or off by itself, while the menu stays open. */
  kind?: 'choice' | 'check';
}

export function MenuCheckItem({ on, kind = 'check', onSelect, ...body }: MenuCheckItemProps) {
  return (
    <Radix.CheckboxItem
      className="bw-menu-item"
      checked={on}
      disabled={body.disabled}
      {...(kind === 'choice' ? { role: 'menuitemradio' } : null)}
      onSelect={(event) => {
        if (kind === 'check') event.preventDefault();
        onSelect?.(event);
      }}
    >
      <ItemBody {...body} />
      <Radix.ItemIndicator className="bw-menu-check">
        <Icon name="check" size={14} />
      </Radix.ItemIndicator>
    </Radix.CheckboxItem>
  );
}

interface MenuChoiceProps {
  title: ReactNode;
  sub?: ReactNode;
  on?: boolean;
  onSelect?: (event: Event) => void;
  icon?: IconProps['name'];
  lead?: ReactNode;
  disabled?: boolean;
}

/** One of several options. The selected one has a check mark. */
export function MenuChoice({ title, on = false, ...rest }: MenuChoiceProps) {
  return (
    <MenuCheckItem {...rest} on={on} kind="choice">
      {title}
    </MenuCheckItem>
  );
}

export const MenuSeparator = () => <Radix.Separator className="bw-menu-line" />;

export const MenuLabel = ({ children }: { children: ReactNode }) => (
  <Radix.Label className="bw-menu-label">{children}</Radix.Label>
);

export function MenuSub({ label, icon, children }: { label: string; icon?: IconName; children: ReactNode }) {
  return (
    <Radix.Sub>
      <Radix.SubTrigger className="bw-menu-item">
        {icon && <Icon name={icon} />}
        <span className="bw-menu-text">{label}</span>
        <Icon name="chevronRight" size={14} />
      </Radix.SubTrigger>
      <Radix.Portal>
        <Radix.SubContent className="bw-popover bw-menu" sideOffset={4} collisionPadding={8}>
          {children}
        </Radix.SubContent>
      </Radix.Portal>
    </Radix.Sub>
  );
}
