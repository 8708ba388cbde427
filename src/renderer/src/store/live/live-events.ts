import { isRunErrorListOutdated, withoutDismissedRun } from 'bolm-ui/runs/run-errors';
import type { LiveEvent } from '@/lib/api/live-socket';
import { emitPageEvent } from '@/lib/page-events';
import { readChannel } from '@/lib/readers/messages';
import type { Channel, Message } from '@/lib/records/messages';
import { mailboxFields } from '@/rules/mailboxes';
import { isDeletedMessage } from '@/rules/message-rules';
import {
  asSleepingIfInactive,
  changeAgents,
  findGuideAgent,
  isGuideAgent,
  patchAgent,
  reloadAgents,
  removeAgentLocally,
  setAgentActive,
  setAgentSuspendedReason,
} from '@/store/agents/agents';
import { upsertHuman } from '@/store/agents/humans';
import { removeMcpServer, upsertMcpServer } from '@/store/agents/mcp-servers';
import { tellAgentMessage } from '@/store/agents/overlay-agents';
import { addRunStep } from '@/store/agents/run-steps';
import { applyRunUpdate } from '@/store/agents/run-updates';
import { scheduleRunErrorsReload } from '@/store/agents/runs';
import { clearTyping, markTyping } from '@/store/agents/typing';
import { putChannel, upsertById } from '@/store/conversations/channel-list';
import { removeChannels, scheduleChannelsReload } from '@/store/conversations/channels';
import { applyMessageUpdate } from '@/store/conversations/messages';
import { handleReadChanged } from '@/store/conversations/read-state';
import { afterLabelsChanged } from '@/store/inbox/labels';
import { handleNotifyClear, handleNotifyMessage, noteNotifySubscription } from '@/store/inbox/notifications';
import { clearNotifications } from '@/store/inbox/shown-notifications';
import { reloadBoardCards } from '../board';
import { batchRenders, getBridge, getState, setState } from '../state';
import type { AppState } from '../types';
import { type LiveData, type Place, readLiveData } from './live-data';
import { noteNewMessage } from './new-message';

const BOARD_DELAY_MS = 1_500;
const SITUATIONS_KEPT = 40;

const contextChanged = ({ channel_id: channelId, thread_root_id: threadRootId = null }: Place) =>
  emitPageEvent('bolm-context', { channelId, threadRootId });

function channelChanged(channel: Channel): void {
  const known = getState().channels.some((entry) => entry.id === channel.id);
  // An update may contain only the changed fields, which isn't enough to add an unknown channel.
  if (known) putChannel(channel);
  else if (channel.members) putChannel(readChannel(channel)!);
  else scheduleChannelsReload();
}

function agentStatus({ agent_id: agentId, ...told }: LiveData['agent.status']): void {
  getBridge()?.overlay?.status({ agentId, state: told.state });
  patchAgent(agentId, ({ status }) => ({
    status: {
      ...status,
      state: told.state,
      current_activity: told.current_activity ?? null,
      updated_at: new Date().toISOString(),
      claim: told.claim ?? null,
      waiting_for: told.waiting_for ?? null,
      queued: told.queued ?? null,
    },
  }));
}

function tellInstructions({ meta }: Message): void {
  if (meta?.version_id) emitPageEvent('bolm-instructions', meta.agent_id);
}

/** Reloads the agents if there is a guide, because its setup progress depends on which agents exist. */
const reloadForGuide = () => {
  if (findGuideAgent(getState().agents)) void reloadAgents();
};

function capSituations(situations: AppState['situations']): AppState['situations'] {
  const all = Object.values(situations);
  if (all.length <= SITUATIONS_KEPT) return situations;
  const newest = all.sort((a, b) =>
    a.updated_at === b.updated_at ? 0 : a.updated_at < b.updated_at ? 1 : -1,
  );
  return Object.fromEntries(newest.slice(0, SITUATIONS_KEPT).map((entry) => [entry.message_id, entry]));
}

let boardTimer: ReturnType<typeof setTimeout> | undefined;

const HANDLERS: { [Type in keyof LiveData]: (data: LiveData[Type]) => void } = {
  'message.created': (message) => {
    noteNewMessage(message);
    emitPageEvent('bolm-message', message);
    tellInstructions(message);
    tellAgentMessage(message);
  },
  'message.updated': (message) => {
    applyMessageUpdate(message);
    tellInstructions(message);
    tellAgentMessage(message);
    if (isDeletedMessage(message)) clearNotifications([message.id]);
    if (getState().runErrors.items.some(({ root }) => root?.id === message.id)) scheduleRunErrorsReload();
  },
  'notify.subscribed': noteNotifySubscription,
  'notify.message': handleNotifyMessage,
  'notify.clear': handleNotifyClear,
  'read.changed': handleReadChanged,
  'channel.created': channelChanged,
  'channel.updated': channelChanged,
  'channel.deleted': ({ id }) => removeChannels([id]),
  'agent.status': agentStatus,
  'agent.updated': ({ agent_id: id, is_active, suspended, suspended_reason }) => {
    if (typeof is_active === 'boolean') setAgentActive(id, is_active);
    if (typeof suspended === 'boolean') {
      setAgentSuspendedReason(id, suspended ? (suspended_reason ?? 'member_left') : null);
    }
  },
  'agent.created': (agent) => {
    if (!agent.id) return;
    changeAgents((agents) => upsertById(agents, asSleepingIfInactive(agent)));
    if (!isGuideAgent(agent)) reloadForGuide();
  },
  'agent.deleted': ({ agent_id: id }) => {
    removeAgentLocally(id);
    reloadForGuide();
  },
  'agent.run': (run) => {
    applyRunUpdate(run);
    if (isRunErrorListOutdated(run, getState().runErrors.items)) scheduleRunErrorsReload();
  },
  'agent.step': (step) => {
    addRunStep(step);
    emitPageEvent('bolm-agent-step', step);
  },
  'agent.mailbox': ({ agent_id: id, ...report }) => patchAgent(id, () => mailboxFields(report)),
  'agent.ssh_key': (key) => emitPageEvent('bolm-ssh-key', key),
  'agent.typing': ({ channel_id, agent_id, thread_root_id }) =>
    markTyping(channel_id, agent_id, thread_root_id ?? null),
  'agent.typing.stop': ({ channel_id, agent_id }) => clearTyping(agent_id, [channel_id]),
  'bolm.situation': (situation) => {
    if (!situation.message_id) return;
    setState(({ situations }) => ({
      situations: capSituations({ ...situations, [situation.message_id]: situation }),
    }));
  },
  'labels.changed': (change) => afterLabelsChanged(change ?? null),
  'run_errors.changed': (change) => {
    const runId = change?.run_id;
    if (runId) setState(({ runErrors }) => ({ runErrors: withoutDismissedRun(runErrors, runId) }));
    scheduleRunErrorsReload();
  },
  'human.updated': upsertHuman,
  'preview.updated': (data) => emitPageEvent('bolm-preview', { type: 'preview.updated', data }),
  'preview.deleted': (data) => emitPageEvent('bolm-preview', { type: 'preview.deleted', data }),
  'mcp.server': ({ server, server_id: id, deleted }) => {
    if (deleted === true && id) removeMcpServer(id);
    else if (server) upsertMcpServer(server);
  },
  'context.updated': contextChanged,
  'context.reset': contextChanged,
  'board.updated': (change) => {
    emitPageEvent('bolm-board', change);
    // Several changes often arrive together, and only the last one triggers the reload.
    clearTimeout(boardTimer);
    boardTimer = setTimeout(() => void reloadBoardCards(), BOARD_DELAY_MS);
  },
  'memory.changed': (change) => emitPageEvent('bolm-memory', change),
  'voice.call.ended': (call) => emitPageEvent('bolm-call-ended', call),
};

/** Applies a live event to the store. Ignores unknown types, because the service may be newer than the page. */
export function handleLiveEvent({ type, data }: LiveEvent): void {
  if (!Object.hasOwn(HANDLERS, type)) return;
  const name = type as keyof LiveData;
  const known = readLiveData[name](data);
  if (known !== undefined) batchRenders(() => (HANDLERS[name] as (data: unknown) => void)(known));
}
