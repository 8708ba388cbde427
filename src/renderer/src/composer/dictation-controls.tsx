/*
 * Provides the visible controls for dictation: the microphone button, the bar shown while
 * recording, and a line for notices. The dictation state and its actions come in through props,
 * and nothing here records or inserts text. A click goes to toggle, cancel or retry, and the first
 * two also return the focus to the text field, where dictated words are inserted. The composer
 * shows either the button or the bar, depending on the phase.
 */
import { IconButton } from 'bolm-ui/icon-button';
import type { CSSProperties, MouseEvent, RefObject } from 'react';
import { translate } from '@/lib/texts/translate';
import { useTickingNow } from '@/runs/clock';
import { getBridge } from '@/store/state';
import { isMacPlatform } from '@/ui/platform';
import type { DictationNotice } from '@/voice/dictation-notices';
import { dictationHotkeyLabel, formatDuration } from '@/voice/dictation-text';
import type { DictationControls } from '@/voice/use-dictation';

/**
 * One bar is drawn for each weight, in this order. The stylesheet receives the weight as a custom
 * property.
 */
const DICTATION_WAVE_SHAPE = [0.35, 0.6, 0.85, 1, 0.7, 0.9, 0.55, 0.8, 0.45, 0.3];
const hotkey = () => dictationHotkeyLabel(isMacPlatform());

interface ControlsProps {
  dictation: DictationControls;
  /** Focuses the text field. */
  takeFocus: () => void;
}

export function VoiceActionButton({ dictation, takeFocus }: ControlsProps) {
  const { active, block } = dictation;
  // Being active comes before being blocked. A block named x would give the key dict.blocked.x, so
  // each kind of block needs a text of that form.
  const key = active ? 'voice.busy' : block ? (`dict.blocked.${block}` as const) : 'voice.start';
  return (
    <IconButton
      className="voice-action"
      data-mode={active ? 'busy' : 'mic'}
      // Not `disabled`: a click checks again whether dictation is possible.
      aria-disabled={(!active && block !== null) || undefined}
      icon="mic"
      label={translate(key)}
      shortcut={active || block ? undefined : hotkey()}
      loading={active}
      // The field keeps the focus, since dictated words are inserted at its caret.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => {
        dictation.toggle();
        takeFocus();
      }}
    />
  );
}

/**
 * A component of its own, so that the ticking clock renders this label again and not the whole
 * bar.
 */
function ElapsedLabel({ since }: { since: number }) {
  const time = formatDuration(useTickingNow(true) - since);
  return (
    <span role="timer" aria-label={translate('voice.elapsed', { time })}>
      {time}
    </span>
  );
}

export function DictationBar({
  dictation,
  wave,
  takeFocus,
}: ControlsProps & { wave: RefObject<HTMLElement | null> }) {
  // The buttons focus the text field first, since undo covers only changes made while it has the focus.
  const inField = (act: () => void) => ({
    // Pressing the mouse button would otherwise move the focus to the button before the click
    // arrives. The call to takeFocus in the click also covers use by keyboard, where no mouse
    // event comes first.
    onMouseDown: (event: MouseEvent) => event.preventDefault(),
    onClick() {
      takeFocus();
      act();
    },
  });
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would look like a form
    <div className="dictation" role="group" aria-label={translate('dict.recording')}>
      <span ref={wave} className="dictation-wave" aria-hidden>
        {DICTATION_WAVE_SHAPE.map((weight, i) => (
          <i key={i} style={{ '--weight': weight } as CSSProperties} />
        ))}
      </span>
      {dictation.startedAt === null ? '0:00' : <ElapsedLabel since={dictation.startedAt} />}
      <IconButton icon="x" label={translate('dict.discard')} shortcut="Esc" {...inField(dictation.cancel)} />
      <IconButton
        icon="check"
        label={translate('dict.accept')}
        shortcut={hotkey()}
        {...inField(dictation.toggle)}
      />
    </div>
  );
}

/**
 * Offers at most one button. Opening the settings comes first, but needs the app's bridge with
 * voice support. Without it, a notice that allows a retry shows that button instead.
 */
export function DictationNoticeLine({ notice, onRetry }: { notice: DictationNotice; onRetry: () => void }) {
  const { text, settings, retry } = notice;
  const voice = getBridge()?.voice;
  return (
    <p className="dictation-notice" role="status">
      {text}{' '}
      {settings && voice ? (
        <button type="button" onClick={() => void voice.openSettings(settings)}>
          {translate('voice.openSettings')}
        </button>
      ) : (
        retry && (
          <button type="button" onClick={onRetry}>
            {translate('dict.retry')}
          </button>
        )
      )}
    </p>
  );
}
