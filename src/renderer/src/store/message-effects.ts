/*
 * Handles what a message entails beyond its own row: a setup step starts follow-ups, and deletions
 * are recorded in `goneFiles`. Both functions compare the message with what was known before.
 */
import { setupActionEffects } from '@/agents/setup-effects';
import { deletedAttachments, isDeletedMessage } from '@/conversation/message-rules';
import type { Message, SetupAction } from './records';
import { isSetupActionMessage, runSetupFollowUps, setupActionFinished } from './setup-actions';
import { getState, setState } from './state';

/**
 * The cast relies on `isSetupActionMessage`, which checks the kind, type and state. Other messages
 * give null.
 */
const setupActionOf = (message: Message | undefined): SetupAction | null =>
  message && isSetupActionMessage(message.author.type, message.meta)
    ? (message.meta as unknown as SetupAction)
    : null;

/** Loads what a setup step that has just ended changed in the workspace. */
export function followSetup(previous: Message | undefined, message: Message): void {
  const action = setupActionOf(message);
  if (!action) return;
  const before = setupActionOf(previous);
  const effects = setupActionEffects(before, action);
  const reloads = effects.some((effect) => effect.kind === 'reload_agents');
  // A step that finished without an agent reload among its effects gets one added: `[]` becomes
  // one `reload_agents`, while a list that already has it stays as it is.
  const missing = !reloads && setupActionFinished(before, action);
  void runSetupFollowUps(missing ? [...effects, { kind: 'reload_agents' }] : effects);
}

/** Lists of files that were loaded before don't know of a deletion. */
export function hideGoneFiles(message: Message): void {
  const { messages, attachments } = getState().goneFiles;
  const files = deletedAttachments(message).filter((file) => !attachments[file.id]);
  const deleted = isDeletedMessage(message) && !messages[message.id];
  // Without a new id, the state isn't touched, so a repeated deletion changes nothing.
  if (!deleted && files.length === 0) return;
  setState({
    goneFiles: {
      messages: deleted ? { ...messages, [message.id]: true } : messages,
      attachments: { ...attachments, ...Object.fromEntries(files.map((file) => [file.id, true])) },
    },
  });
}
