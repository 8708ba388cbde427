import type { MessageMeasure } from '@shared/ipc/kinds/capsule';
import type { BrowserWindow } from 'electron';
import { type CapsuleVoice, capsule, overlayEvents, redraw } from './capsule';
import { capsuleWindow } from './capsule-window';

/**
 * Shows, replaces or removes the row of a spoken answer. Nothing calls this yet, because push-to-talk shows its answers
 * at the island or the cat.
 */
export function overlayVoice(voice: CapsuleVoice | null): void {
  if (voice?.text !== capsule.voice?.text) {
    capsule.voiceMeasure = null;
    foldAnswer();
  }
  capsule.voice = voice;
  void redraw();
}

/** Unfolds or folds the spoken answer. An unfolded one has the focus, so that Escape or a click elsewhere folds it. */
export function unfoldAnswer(open: boolean): void {
  if (changeAnswer(open && Boolean(capsule.voice?.text))) void redraw();
}

export const foldAnswer = (): void => void changeAnswer(false);

function changeAnswer(open: boolean): boolean {
  if (open === capsule.voiceExpanded) return false;
  capsule.voiceExpanded = open;
  const window = capsuleWindow()?.window;
  if (window && open) {
    window.setFocusable(true);
    window.focus();
  } else if (window) {
    if (window.isFocused()) window.blur();
    window.setFocusable(false);
  }
  overlayEvents.emit('voice-expanded', open);
  return true;
}

export const watchFocus = (window: BrowserWindow): void =>
  void window.on('blur', () => {
    if (capsuleWindow()?.window === window) unfoldAnswer(false);
  });

export function measureAnswer({ overflow, height, wide }: MessageMeasure): void {
  const before = capsule.voiceMeasure;
  const next = {
    // Only the folded answer can tell whether the text is too long for its lines.
    overflow: overflow || (wide && before?.overflow === true),
    height: Math.round(height),
    wide,
  };
  const same = before?.overflow === next.overflow && before.height === next.height && before.wide === wide;
  if (same) return;
  capsule.voiceMeasure = next;
  void redraw();
}
