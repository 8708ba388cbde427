import { isLayerOpen } from 'bolm-ui/open-layer';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useColumnEscape } from '../column/use-column-escape';

const WRITES = 'input:not([type=radio]),textarea,select,[contenteditable]:not([contenteditable=false])';
const OPTION = '[role=radio],input[type=radio]';

interface WizardKeys {
  onBack: () => void;
  onNext: () => void;
  /** Whether the arrow keys choose an option even if none has the focus. True in steps that only list options. */
  listens: boolean;
}

function chooseNeighbour(column: HTMLElement, by: 1 | -1): void {
  const rows = [...column.querySelectorAll<HTMLButtonElement>('[role=radio]:not(:disabled)')];
  const at = rows.findIndex((row) => row.ariaChecked === 'true');
  const next = at < 0 ? rows.at(by === 1 ? 0 : -1) : rows[at + by];
  next?.focus();
  next?.click();
}

/** Handles the wizard's keys: Escape goes back, Enter continues, and the arrow keys choose an option. */
export function useWizardKeys(column: RefObject<HTMLElement | null>, keys: WizardKeys): void {
  const { onBack, onNext, listens } = keys;
  useColumnEscape(column, onBack);
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const target = event.target as HTMLElement;
    if (event.defaultPrevented || isLayerOpen()) return;
    if (!column.current?.contains(target) || column.current.closest('[inert]')) return;
    const isOption = target.matches(OPTION);
    const command = event.metaKey || event.ctrlKey || event.altKey;

    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      if (!listens || command || isOption || target.matches(WRITES)) return;
      event.preventDefault();
      chooseNeighbour(column.current, event.key === 'ArrowDown' ? 1 : -1);
    }
    if (event.key !== 'Enter' || event.shiftKey || target.matches('textarea')) return;
    // On an option that isn't chosen yet, Enter chooses it instead of continuing.
    if (isOption ? target.ariaChecked === 'false' : target.closest('button,a')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    onNext();
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown, true);
    return () => window.removeEventListener('keydown', onKeyDown, true);
  }, []);
}
