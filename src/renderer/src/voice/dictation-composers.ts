import { isDialogOpen, isLayerOpen } from 'bolm-ui/open-layer';
import { isMacPlatform } from '@/ui/platform';
import { isDictationHotkey } from './dictation-text';

/** A composer that supports dictation. */
interface DictationComposer {
  root: () => HTMLElement | null;
  active: () => boolean;
  toggle: () => void;
  cancel: () => void;
}

/** The composers on the page, each with the time when it last received the focus. */
const composers = new Map<DictationComposer, number>();

/** Makes the keyboard shortcuts for dictation work in a composer. Returns the unsubscribe function. */
export function registerDictationComposer(composer: DictationComposer): () => void {
  if (composers.size === 0) window.addEventListener('keydown', onKey, true);
  composers.set(composer, 0);
  const root = composer.root();
  const focused = () => composers.set(composer, performance.now());
  root?.addEventListener('focusin', focused);
  return () => {
    root?.removeEventListener('focusin', focused);
    composers.delete(composer);
    if (composers.size === 0) window.removeEventListener('keydown', onKey, true);
  };
}

/** Returns the composers that can be used. Those behind the settings stay on the page, but are inert. */
const usableComposers = () =>
  [...composers.keys()].filter((one) => one.root()?.isConnected && !one.root()?.closest('[inert]'));

/** Returns the composer that is dictating, else the focused one, else the one that was focused last. */
function pickDictationComposer(): DictationComposer | undefined {
  const here = usableComposers();
  const latest = Math.max(...here.map((one) => composers.get(one)!));
  return (
    here.find((one) => one.active()) ??
    here.find((one) => one.root()?.contains(document.activeElement)) ??
    here.find((one) => composers.get(one) === latest)
  );
}

function onKey(event: KeyboardEvent): void {
  if (event.isComposing) return;
  if (isDictationHotkey(event, isMacPlatform())) {
    const composer = isDialogOpen() ? undefined : pickDictationComposer();
    if (!composer) return;
    event.preventDefault();
    if (!event.repeat) composer.toggle();
    return;
  }
  const plain = !(event.ctrlKey || event.metaKey || event.altKey || event.shiftKey);
  if (event.key !== 'Escape' || !plain || isLayerOpen()) return;
  const listening = usableComposers().find((one) => one.active());
  if (!listening) return;
  event.preventDefault();
  // Otherwise Escape would also close the panel that contains the composer.
  event.stopImmediatePropagation();
  listening.cancel();
}
