import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { isFocusFree, lastingFocus } from 'bolm-ui/return-focus';
import { type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { translate } from '@/lib/texts/translate';
import { useHoldForEdits } from '@/store/session/session-end';
import { latinKey } from '@/ui/latin-key';
import { shortcutLabel } from '@/ui/platform';
import { SaveBarContext, saveAll } from '@/ui/save/save-bar-section';
import { SaveGuard } from '@/ui/save/save-guard';
import { openSaveGuard } from '@/ui/unsaved';
import './save-bar.css';

export function SaveBarProvider({ children }: { children: ReactNode }) {
  const [guard] = useState(() => new SaveGuard());
  useEffect(() => openSaveGuard(guard), [guard]);
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey) || event.altKey || event.shiftKey) return;
      if (latinKey(event) !== 's') return;
      event.preventDefault();
      // The question about unsaved edits counts as a dialog too, but saving is one of its options.
      if (guard.state.asking || !isDialogOpen()) void saveAll(guard);
    };
    window.addEventListener('keydown', onKeyDown, true);
    return () => window.removeEventListener('keydown', onKeyDown, true);
  }, [guard]);
  return <SaveBarContext value={guard}>{children}</SaveBarContext>;
}

const countText = (n: number) => (n === 1 ? translate('savebar.one') : translate('savebar.many', { n }));

/** Returns the focus to where it was before the question about unsaved edits, if the person goes on editing. */
function useRestoredFocus(): void {
  const [before] = useState(lastingFocus);
  useEffect(
    () => () => {
      if (isFocusFree()) before?.focus();
    },
    [before],
  );
}

function Question({ guard, save }: { guard: SaveGuard; save: ReactNode }) {
  const { total, saving } = guard.state;
  useRestoredFocus();
  const title = translate(saving ? 'edit.saving' : 'edit.discardQ');
  return (
    <div className="save-bar" role="alertdialog" aria-label={title} data-asking>
      <span className="save-bar-text">
        <Icon name="alert" size={15} />
        <b>{title}</b> {!saving && countText(total)}
      </span>
      <Button size="sm" variant="ghost" autoFocus onClick={() => guard.keep()}>
        {translate('edit.keep')}
      </Button>
      <Button size="sm" variant="danger" onClick={() => guard.discard()}>
        {translate(saving ? 'edit.leave' : 'edit.discard')}
      </Button>
      {save}
    </div>
  );
}

/** Moves the focus back to the edited field when the bar disappears together with the button that was clicked. */
function useReturnToField(): void {
  const [first] = useState(lastingFocus);
  useEffect(() => {
    let edited = first;
    const onFocusIn = ({ target }: FocusEvent) => {
      if (!(target as Element).closest('.save-bar')) edited = lastingFocus(target as Element);
    };
    document.addEventListener('focusin', onFocusIn);
    return () => {
      document.removeEventListener('focusin', onFocusIn);
      if (isFocusFree()) edited?.focus({ preventScroll: true });
    };
  }, [first]);
}

function SaveBar({ guard }: { guard: SaveGuard }) {
  useReturnToField();
  const { total, canSave, saving, asking, error } = guard.state;
  const save = (
    <Button
      size="sm"
      variant="primary"
      loading={saving}
      disabled={!canSave}
      onClick={() => void saveAll(guard)}
    >
      {translate('save')}
      {!saving && <Kbd>{shortcutLabel('⌘S')}</Kbd>}
    </Button>
  );
  if (asking) return <Question guard={guard} save={save} />;
  return (
    <section className="save-bar" aria-label={translate('savebar.label')} data-error={error ? '' : undefined}>
      {error ? (
        <span className="save-bar-text" role="alert">
          <Icon name="alert" size={15} />
          {error}
        </span>
      ) : (
        <span className="save-bar-text">
          <i className="save-bar-dot" />
          {countText(total)}
        </span>
      )}
      <Button size="sm" variant="ghost" disabled={saving || total === 0} onClick={() => guard.discardAll()}>
        {translate('edit.discard')}
      </Button>
      {save}
    </section>
  );
}

/** Shows the save bar, or nothing while there is nothing to save. */
export function SaveBarOutlet() {
  const guard = useContext(SaveBarContext)!;
  const { total, error } = useSyncExternalStore(guard.subscribe, () => guard.state);
  useHoldForEdits(total > 0);
  return total > 0 || error ? <SaveBar guard={guard} /> : null;
}
