import type { CapsuleRow } from '@shared/capsule/payload';
import type { CritterState } from 'bolm-ui/critter/poses';
import { type OverlayLang, overlayText } from '../i18n-overlay';
import { stepLine } from '../step-line';

type Tone = 'live' | 'wait' | 'error' | 'rest';

export interface RowStatus {
  line: string;
  tone: Tone;
  pose: CritterState;
  /** Whether the agent is still busy, so that there is something to stop. */
  live: boolean;
}

/** Returns how a row shows its agent's state. Once the run is over, a failed attempt to stop it no longer matters. */
export function statusOf(row: CapsuleRow, lang: OverlayLang, platform: string): RowStatus {
  if (row.voice) return voiceStatus(row.voice.phase, lang);
  if (row.stopped)
    return { line: overlayText(lang, 'overlay.stopped'), tone: 'rest', pose: 'idle', live: false };
  if (row.ending)
    return { line: overlayText(lang, 'overlay.done'), tone: 'rest', pose: 'success', live: false };
  if (row.stopping)
    return { line: overlayText(lang, 'overlay.stopping'), tone: 'rest', pose: 'idle', live: true };
  if (row.stopError)
    return { line: overlayText(lang, 'overlay.stopFailed'), tone: 'error', pose: 'working', live: true };
  const line = stepLine(row.step, lang, platform);
  const waits = row.step.kind === 'approval' || row.step.kind === 'ask';
  return { line, tone: waits ? 'wait' : 'live', pose: waits ? 'waiting' : 'working', live: true };
}

function voiceStatus(phase: string, lang: OverlayLang): RowStatus {
  const thinks = phase.startsWith('think');
  return {
    line: overlayText(lang, thinks ? 'overlay.voiceThinking' : 'overlay.voiceAnswer'),
    tone: 'live',
    pose: thinks ? 'thinking' : 'talking',
    live: true,
  };
}

const GRAVITY: Tone[] = ['error', 'wait', 'live', 'rest'];

/** Returns the most urgent tone, which the minimized capsule shows for all its agents. */
export const mostUrgentTone = (tones: readonly Tone[]): Tone =>
  GRAVITY.find((tone) => tones.includes(tone)) ?? 'rest';
