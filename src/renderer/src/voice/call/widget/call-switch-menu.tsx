/*
 * Shows the agents to switch to, with its own handling of focus and keys. On mounting, it focuses
 * the first entry and starts to listen for presses outside. The arrow keys then move the focus,
 * while Escape, Tab, a pick or a press outside calls `onClose`. The parent has to unmount the menu
 * in response, because the menu doesn't hide itself.
 */
import { Icon } from 'bolm-ui/icon';
import { type KeyboardEvent, type RefObject, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import type { SwitchItem } from '../call-view';

interface CallSwitchMenuProps {
  items: readonly SwitchItem[];
  /** The button that opens and closes the menu. A click on it therefore doesn't count as a click outside the menu. */
  button: RefObject<HTMLButtonElement | null>;
  onPick: (agentId: string) => void;
  onClose: () => void;
}

/** A menu in the call's window. It can't use the kit's menus, which would open in the main window. */
export function CallSwitchMenu({ items, button, onPick, onClose }: CallSwitchMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const entries = () => [...(menu.current?.querySelectorAll<HTMLElement>('[role=menuitemradio]') ?? [])];

  useEffect(() => {
    const box = menu.current!;
    // The listener has to be on the document that contains the menu, since the global `document`
    // gets no events from the call's window.
    const page = box.ownerDocument;
    box.querySelector<HTMLElement>('[role=menuitemradio]')?.focus();
    const pressed = ({ target }: PointerEvent) => {
      const at = target as Node;
      if (!box.contains(at) && !button.current?.contains(at)) onClose();
    };
    page.addEventListener('pointerdown', pressed);
    return () => page.removeEventListener('pointerdown', pressed);
  }, [button, onClose]);

  // Used for Escape and for a pick, where the focus would otherwise be lost with the removed
  // entry. Tab and a press outside call `onClose` directly, so that the focus can go elsewhere.
  const close = () => {
    onClose();
    button.current?.focus();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (event.key === 'Escape') close();
    else if (event.key === 'Tab') onClose();
    else if (step) {
      const all = entries();
      const at = all.indexOf(event.target as HTMLElement);
      // Wraps around at both ends, because `at` takes negative indexes. With three entries,
      // ArrowUp on the first gives -1 % 3 = -1, the last one, and ArrowDown on the last gives 3 %
      // 3 = 0.
      all.at((at + step) % all.length)?.focus();
    } else return;
    // Tab keeps its default action, which moves the focus on.
    if (event.key !== 'Tab') event.preventDefault();
    // Otherwise Escape would also hang up.
    event.stopPropagation();
  };
  return (
    <div
      ref={menu}
      className="bw-popover bw-menu call-switch"
      role="menu"
      tabIndex={-1}
      aria-label={translate('callD1.switchLabel')}
      onKeyDown={onKeyDown}
    >
      <p className="bw-menu-label">{translate('callD1.switchHead')}</p>
      {items.map(({ id, name, subtitle, current }) => (
        <button
          key={id}
          type="button"
          className="bw-menu-item"
          role="menuitemradio"
          aria-checked={current}
          tabIndex={-1}
          onClick={() => {
            // A pick of the current agent just closes the menu.
            close();
            if (!current) onPick(id);
          }}
        >
          <AgentAvatar agentId={id} size={22} still />
          <span className="bw-menu-text">
            {name}
            {subtitle && <span className="bw-menu-sub">{subtitle}</span>}
          </span>
          {current && (
            <span className="bw-menu-check">
              <Icon name="check" size={14} />
            </span>
          )}
        </button>
      ))}
    </div>
  );
}
