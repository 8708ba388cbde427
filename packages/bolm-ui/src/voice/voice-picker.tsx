import { type CSSProperties, type KeyboardEvent, type ReactNode, useRef } from 'react';
import type { CritterState } from '../critter/poses';
import { Icon } from '../icon';
import { Spinner } from '../spinner';
import type { Voice } from './voices';
import './voice-picker.css';

interface VoicePickerProps {
  voices: readonly Voice[];
  selected: string | null;
  onChange: (voice: string) => void;
  onPreview: (voice: string) => void;
  onStop: () => void;
  /** The voice whose preview is playing or loading. */
  previewed: string | null;
  loading: boolean;
  /** The current loudness of the preview, from 0 to 1. */
  level: number;
  /** The text that the voices speak. */
  line: string;
  drawAvatar: (look: { size: number; mood: CritterState; still: boolean }) => ReactNode;
  label: string;
}

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** A choice of voices. A click selects a voice and plays its preview, the arrow keys only play it. */
export function VoicePicker(props: VoicePickerProps) {
  const { voices, selected, onChange, onPreview, onStop, previewed, loading, level, line } = props;
  const list = useRef<HTMLDivElement>(null);
  const speaks = previewed !== null && !loading;
  const stop = voices.some((voice) => voice.id === selected) ? selected : voices[0]?.id;

  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key];
    if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
    const buttons = [...(list.current?.querySelectorAll('button') ?? [])];
    const at = (buttons.indexOf(event.target as HTMLButtonElement) + step + buttons.length) % buttons.length;
    event.preventDefault();
    buttons[at]?.focus();
    if (voices[at]) onPreview(voices[at].id);
  };
  return (
    <div className="bw-voices" style={{ '--level': level } as CSSProperties}>
      <div className="bw-voices-stage" data-speaks={speaks || undefined}>
        {props.drawAvatar({ size: 72, mood: speaks ? 'talking' : 'idle', still: !speaks })}
        <p>{line}</p>
      </div>
      <div
        ref={list}
        role="radiogroup"
        aria-label={props.label}
        className="bw-voices-list"
        onKeyDown={onKeyDown}
      >
        {voices.map(({ id, name }) => (
          // biome-ignore lint/a11y/useSemanticElements: the arrow keys play a preview, they don't select
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={id === selected}
            tabIndex={id === stop ? 0 : -1}
            onClick={() => {
              // Also called for the selected voice, which may only be the default until the person chooses it.
              onChange(id);
              if (id === previewed && id === selected) onStop();
              else onPreview(id);
            }}
          >
            {id === previewed && loading ? (
              <Spinner size={14} label="" />
            ) : (
              <Icon name={id === previewed ? 'stop' : 'play'} size={14} />
            )}
            <span>{name}</span>
            {id === selected && <Icon name="check" size={14} />}
          </button>
        ))}
      </div>
    </div>
  );
}
