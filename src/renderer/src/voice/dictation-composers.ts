import { isDialogOpen, isLayerOpen } from 'bolm-ui/open-layer';
import { isMacPlatform } from '@/ui/platform';
import { isDictationHotkey } from './dictation-text';

/** A composer on the page that can take speech down. */
interface DictationComposer {
  root: () => HTMLElement | null;
  active: () => boolean;
  toggle: () => void;
  cancel: () => void;
}

/** When each of them last had the focus. */
const composers = new Map<DictationComposer, number>();

/** Lets the keys reach it until the returned function is called. */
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

/** What the settings cover stays on the page, but no key is meant for it. */
const inSight = () =>
  [...composers.keys()].filter((one) => one.root()?.isConnected && !one.root()?.closest('[inert]'));

/** The one that listens; else where the person writes; else where they wrote last. */
function pickDictationComposer(): DictationComposer | undefined {
  const here = inSight();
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
  const listening = inSight().find((one) => one.active());
  if (!listening) return;
  event.preventDefault();
  // Others would close the panel around it.
  event.stopImmediatePropagation();
  listening.cancel();
}
