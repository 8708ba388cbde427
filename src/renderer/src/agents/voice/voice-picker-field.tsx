/*
 * Shows the voice picker as soon as the catalog is there, and lets each voice speak a greeting
 * with the agent's name. Until then there is a skeleton, and after a while a message. The audio of
 * the selected voice is fetched in advance into the cache that `useVoicePreview` reads, so that
 * playing it needs no second request.
 */
import type { CritterKind } from 'bolm-ui/critter/look';
import { Skeleton } from 'bolm-ui/skeleton';
import { VoicePicker } from 'bolm-ui/voice/voice-picker';
import { voicePreviewKey, voicesFor } from 'bolm-ui/voice/voices';
import { useEffect, useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { callGreeting } from '@/voice/call/call-phrases';
import { voiceLanguage } from '@/voice/voice-languages';
import { useVoiceSettings } from '@/voice/voice-settings';
import { useVoicePreview } from './use-voice-preview';
import { fetchVoicePreview } from './voice-preview-cache';
import './texts';

const PATIENCE_MS = 6000;
const PREFETCH_MS = 400;

interface VoicePickerFieldProps {
  /** The agent's name. */
  name: string;
  /**
   * The agent's own voice; null if it has none.
   */
  value: string | null;
  /** The voice that the agent uses if it has none of its own. */
  fallback: string | null;
  onChange: (voice: string) => void;
  seed: string;
  color: string;
  kind: CritterKind;
}

export function VoicePickerField(props: VoicePickerFieldProps) {
  const { name, value, fallback, onChange, seed, color, kind } = props;
  const settings = useVoiceSettings({ catalog: true });
  // Without a language in the settings, the app's language is used, and German if that has no
  // voice language.
  const language = settings.language ?? voiceLanguage(currentLang()) ?? 'de';
  const line = callGreeting(name, language);
  const selected = value ?? fallback;
  const { preview, ...speech } = useVoicePreview(line, language);
  const { catalog } = settings;

  // Stays true once set, but matters only without a catalog: one that arrives later still replaces
  // the message.
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);

  // A boolean, so that a new catalog object alone doesn't restart the prefetch.
  const ready = catalog !== null;
  useEffect(() => {
    if (!ready || !selected) return;
    // Each change of voice clears the timer, so clicking through the voices quickly fetches only
    // one that stays selected for 400 ms. The key has to be built exactly as in `useVoicePreview`,
    // or the prefetched audio would never be found.
    const timer = setTimeout(() => {
      // Ignore a failure: nobody waits for this prefetch, and playing the voice tries again.
      fetchVoicePreview(voicePreviewKey(selected, language, line), line, selected, language).catch(() => {});
    }, PREFETCH_MS);
    return () => clearTimeout(timer);
  }, [ready, selected, language, line]);

  if (!catalog) {
    return late ? (
      <p className="ap-quiet">{translate('voiceChat.voicesFailed')}</p>
    ) : (
      <Skeleton h={320} r={12} />
    );
  }
  return (
    <div className="bw-field">
      <span className="bw-label">{translate('voiceChat.voice')}</span>
      <VoicePicker
        {...speech}
        voices={voicesFor(catalog.voices, language, value)}
        selected={selected}
        onChange={onChange}
        onPreview={preview}
        onStop={speech.stop}
        line={line}
        label={translate('voiceChat.voice')}
        drawAvatar={({ size, mood, still }) => (
          <AgentAvatar seed={seed} color={color} kind={kind} size={size} state={mood} still={still} />
        )}
      />
      <p className="bw-hint">{translate('voiceChat.voiceHint', { name })}</p>
    </div>
  );
}
