/*
 * Connects the cached speech requests to a player and keeps the state that a voice picker shows.
 * Each preview takes a number from `count`; a newer preview, a stop or unmounting raises it, and
 * work with an outdated number gives up after its next wait. While a sound plays, its loudness is
 * read once per animation frame.
 */
import { showToast } from 'bolm-ui/toast';
import { voicePreviewKey } from 'bolm-ui/voice/voices';
import { useEffect, useRef, useState } from 'react';
import { VoicePlayer } from '@/lib/audio/voice-player';
import { translate } from '@/lib/texts/translate';
import { fetchVoicePreview } from './voice-preview-cache';

/** Plays a line in different voices, one at a time. Only the last requested one counts, even if others load later. */
export function useVoicePreview(line: string, language: string) {
  const [previewed, setPreviewed] = useState<string | null>(null);
  const [loading, setLoading] = useState(false);
  const [level, setLevel] = useState(0);
  const [player] = useState(() => new VoicePlayer());
  const count = useRef(0);

  const rest = () => {
    setPreviewed(null);
    setLoading(false);
    setLevel(0);
  };
  const stop = () => {
    count.current += 1;
    player.stop();
    rest();
  };
  const preview = async (voice: string) => {
    // Has to come before `mine` is read, as it raises the count.
    stop();
    const mine = count.current;
    const current = () => mine === count.current;
    setPreviewed(voice);
    setLoading(true);
    try {
      const key = voicePreviewKey(voice, language, line);
      const bytes = await fetchVoicePreview(key, line, voice, language);
      if (!current()) return;
      await player.play(bytes, current, rest);
      if (current()) setLoading(false);
    } catch {
      // A failure of an outdated request is nobody's concern any more, so it shows no message and
      // leaves the newer preview alone.
      if (!current()) return;
      stop();
      showToast({ tone: 'error', title: translate('voiceChat.previewFailed') });
    }
  };

  useEffect(
    () => () => {
      count.current += 1;
      player.close();
    },
    [player],
  );

  const speaks = previewed !== null && !loading;
  useEffect(() => {
    if (!speaks) return;
    // `frame` is the latest request each time, so the cleanup cancels the one that is still
    // waiting.
    let frame = requestAnimationFrame(function read() {
      setLevel(player.level());
      frame = requestAnimationFrame(read);
    });
    return () => cancelAnimationFrame(frame);
  }, [speaks, player]);

  return { previewed, loading, level, preview: (voice: string) => void preview(voice), stop };
}
