import { Listeners } from 'bolm-ui/listeners';
import { dropExcludedSpans, useExcludedTerms } from 'bolm-ui/privacy/excluded-terms';
import { type PseudonymSpan, rebaseSpans, worthPreviewing } from 'bolm-ui/privacy/spans';
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { isPrivacyOn } from './org-flags';
import { previewSpans } from './sent-marks';
import { onPseudoTermsChanged, pseudoTermsVersion } from './term-lists';

export const PREVIEW_DEBOUNCE_MS = 600;
const PREVIEW_FAILURE_LIMIT = 3;
export const PREVIEW_PAUSE_MS = 30_000;

interface MarkedText {
  text: string;
  spans: readonly PseudonymSpan[];
}

const UNMARKED: MarkedText = { text: '', spans: [] };

/**
 * Finds out which parts of a text being written will be replaced before an AI reads it, whenever the person pauses
 * typing. As long as nothing is marked, a key press only restarts a timer and renders nothing.
 */
export class ComposerPreview {
  private shown = UNMARKED;
  private text = '';
  private run = 0;
  private failures = 0;
  private lastFailure = 0;
  private terms = pseudoTermsVersion();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly listeners = new Listeners('composer marks');

  constructor(readonly orgId: string | null) {}

  readonly subscribe = this.listeners.subscribe;
  readonly snapshot = () => this.shown;

  /** Checks the text again after every change to the terms or settings. Returns the function that ends the preview. */
  start(): () => void {
    const end = onPseudoTermsChanged(() => this.look());
    return () => {
      end();
      this.run += 1;
      clearTimeout(this.timer);
    };
  }

  typed(text: string): void {
    const { text: before, spans } = this.shown;
    this.text = text;
    if (spans.length > 0) this.show(rebaseSpans(before, text, spans));
    this.look();
  }

  private show(spans: readonly PseudonymSpan[]): void {
    const last = this.shown.spans;
    const same = spans.length === last.length && spans.every((span, i) => span === last[i]);
    const next = spans.length > 0 ? { text: this.text, spans: same ? last : spans } : UNMARKED;
    if (next === this.shown) return;
    this.shown = next;
    this.listeners.notify();
  }

  private look(): void {
    const run = ++this.run;
    clearTimeout(this.timer);
    const { orgId, text } = this;
    if (!orgId || !worthPreviewing(text)) {
      this.show([]);
      return;
    }
    const terms = pseudoTermsVersion();
    const changed = terms !== this.terms;
    this.terms = terms;
    if (changed) this.failures = 0;
    const paused = this.failures >= PREVIEW_FAILURE_LIMIT && Date.now() - this.lastFailure < PREVIEW_PAUSE_MS;
    if (paused) return;
    this.timer = setTimeout(
      () => void this.ask(orgId, text, run, changed),
      changed ? 0 : PREVIEW_DEBOUNCE_MS,
    );
  }

  private async ask(orgId: string, text: string, run: number, changed: boolean): Promise<void> {
    const isOn = await isPrivacyOn(orgId);
    if (run !== this.run) return;
    if (!isOn) {
      // Marks would suggest a protection that is switched off.
      this.show([]);
      return;
    }
    try {
      const spans = await previewSpans(orgId, text);
      if (run !== this.run) return;
      this.failures = 0;
      this.show(spans ?? []);
    } catch {
      if (run !== this.run) return;
      this.failures += 1;
      this.lastFailure = Date.now();
      // The terms or settings have changed, so the old marks may be wrong.
      if (changed) this.show([]);
    }
  }
}

/** Previews the text that is being written. `watch` must report it immediately and after every change. */
export function usePrivacyPreview(
  orgId: string | null,
  watch: (onText: (text: string) => void) => () => void,
): ComposerPreview {
  const preview = useMemo(() => new ComposerPreview(orgId), [orgId]);
  useEffect(() => {
    const endings = [preview.start(), watch((text) => preview.typed(text))];
    return () => {
      for (const end of endings) end();
    };
  }, [preview, watch]);
  return preview;
}

/** Returns the parts to mark as replaced. The array stays the same as long as only the text after them changes. */
export function useMarks({ orgId, subscribe, snapshot }: ComposerPreview): readonly PseudonymSpan[] {
  const spans = useSyncExternalStore(subscribe, () => snapshot().spans);
  const excluded = useExcludedTerms(orgId);
  return useMemo(() => dropExcludedSpans(spans, excluded), [spans, excluded]);
}

/**
 * Returns the marked text, for components that render it themselves. It changes with every key press while there are
 * marks.
 */
export const useMarkedText = ({ subscribe, snapshot }: ComposerPreview): string =>
  useSyncExternalStore(subscribe, () => snapshot().text);
