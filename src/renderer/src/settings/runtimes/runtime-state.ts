import type { StatusChipProps } from 'bolm-ui/badge';
import type { TextKey } from '@/lib/texts/catalog';
import type { RuntimeField } from '@/store/agents/runtimes';
import { RUNTIME_WORDS } from './runtime-words';

const RUNTIME_ERROR_STATES = ['failed', 'expired', 'auth_expired', 'auth_required', 'invalid'];

/** Returns the text for a state. The service may send states that this version doesn't know. */
export function runtimeStateKey(card: RuntimeField, state: string | null | undefined): TextKey {
  const { states } = RUNTIME_WORDS[card];
  const known = (state ?? '').trim();
  if (Object.hasOwn(states, known)) return states[known]!;
  return RUNTIME_ERROR_STATES.includes(known) ? states.error : states.not_connected;
}

const TONES = new Map<string, StatusChipProps['tone']>([
  ['connected', 'ok'],
  ['starting', 'warn'],
  ['awaiting_code', 'warn'],
  ['awaiting_login', 'warn'],
  ['error', 'error'],
]);

export const runtimeStateTone = (state: string): StatusChipProps['tone'] => TONES.get(state) ?? 'neutral';
