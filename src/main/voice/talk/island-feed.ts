/*
 * Feeds the island with two separate messages: what push-to-talk is doing now, and the settings it
 * needs for its labels and keys. Both are computed afresh from the shared `talk` on each push, so
 * nothing is remembered here and a push after each change is enough.
 */
import { inLang } from '@shared/both-languages';
import type { IslandTalk } from '@shared/ipc/kinds/island';
import { islandSettings, islandTalk } from 'computer-use/island';
import { IS_MAC } from 'computer-use/platform';
import { lang } from '../../texts/t';
import { stopKey } from './keys';
import { keyLabel, keyShort, toggleLabel } from './labels';
import { fixedTarget } from './recipients';
import { PLATFORM_KEYS, shownView, talk } from './state';

/** Returns null for an ellipsis, which stands for no words yet. */
const wordsOf = (text: string | undefined): string | null => (text?.trim() && text !== '…' ? text : null);

export const pushIsland = (): void => islandTalk(talkAtIsland());

/** Returns what the island shows: always the answer, but listening and errors only if the cat doesn't show them. */
function talkAtIsland(): IslandTalk | null {
  // The order of the checks below is the priority: listening and errors cover an older answer, and
  // a finished answer goes before thinking.
  const { answer, settings } = talk;
  const view = shownView();
  const fixed = fixedTarget(settings.target, talk.agents);
  const atIsland = settings.place !== 'edge';
  const base = {
    agentId: fixed?.id ?? null,
    name: fixed?.name ?? null,
    auto: !fixed,
    sent: false,
    speaking: false,
    level: 0,
    actions: [],
  };
  if (atIsland && view.state === 'listening')
    return { ...base, phase: 'listen', text: wordsOf(view.text), level: view.level ?? null };
  // `waits` is true if `shownView` returned something other than the current view.
  if (atIsland && view.error)
    return {
      ...base,
      phase: 'error',
      text: view.error.text,
      actions: view.error.actions,
      waits: view !== talk.view,
    };
  // While the recipient is still being chosen, `answer.agentId` is null and the fixed agent, if
  // there is one, stands in.
  const agentId = answer?.agentId ?? base.agentId;
  if (answer?.phase === 'answer')
    return {
      ...base,
      phase: 'answer',
      text: answer.text,
      agentId,
      name: answer.name ?? base.name,
      sent: true,
      speaking: view.state === 'talking',
    };
  // With the cat at the edge, thinking appears here only once `answer` exists, which `sendVoice`
  // sets when it starts. Until then `sent` is false.
  if (answer || (atIsland && view.state === 'thinking'))
    return {
      ...base,
      phase: 'think',
      text: wordsOf(view.text),
      agentId,
      name: answer?.name ?? view.to ?? base.name,
      sent: answer !== null,
    };
  return null;
}

/**
 * Resolves the stored ids, so the island gets ready labels. `target` is null for the automatic
 * choice, and `stop` is null if the shortcut is off.
 */
export function pushIslandSettings(): void {
  const { place, notes, target, stopKey: stopId } = talk.settings;
  const fixed = fixedTarget(target, talk.agents);
  const stop = stopKey(stopId, PLATFORM_KEYS);
  islandSettings({
    place,
    notes,
    keyShort: keyShort(),
    keyLabel: keyLabel(),
    mode: talk.mode,
    toggleLabel: toggleLabel('short'),
    target: fixed && { id: fixed.id, name: fixed.name },
    stop: stop && {
      label: inLang(lang(), stop.label),
      accelerator: stop.accelerator,
      viaWatcher: IS_MAC && talk.mode === 'hold',
    },
  });
}
