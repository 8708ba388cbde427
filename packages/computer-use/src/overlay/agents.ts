import type { AgentProgress } from '@shared/capsule/step';
import { Refusal } from '../refusal';
import type { ToolOutcome, ToolRequest } from '../requests';
import { capsule, redraw } from './capsule';
import { endQuestion, endRun, isLive, noteStep, touch } from './sessions';
import { stepFor } from './step-for';

const MODE_KEPT_MS = 10 * 60_000;
const MOST_LOOKS = 1000;
const LOOKS_AT_ONCE = 500;

/** The size of the capsule that an agent requested while none was shown. It applies once the next agent appears. */
let wished: { mode: 'expanded' | 'minimized'; at: number } | null = null;

export const forgetRequestedSize = (): void => {
  wished = null;
};

/**
 * Shows in the capsule that an agent acts or waits for the person. `counted`: this adds to the agent's number of steps.
 * Returns a function that must be called when a question to the person has ended.
 */
export function overlayActivity(request: ToolRequest, phase: 'approval' | 'run', counted = true): () => void {
  const { agent, run_id: runId = null, tool, args } = request;
  const agentId = agent?.id;
  if (!agentId) return () => {};
  const isNew = !capsule.state.sessions.some((session) => session.agentId === agentId && isLive(session));
  const step = phase === 'approval' ? ({ kind: 'approval' } as const) : stepFor(tool, args);
  const report = { agentId, name: agent.name ?? '', runId, step, count: counted };
  capsule.state = noteStep(capsule.state, report, Date.now());
  if (isNew && wished && Date.now() - wished.at < MODE_KEPT_MS) {
    capsule.state = { ...capsule.state, mode: wished.mode };
    wished = null;
  }
  void redraw();
  const shown = capsule.state.sessions[0]?.step;
  return () => {
    if (!shown) return;
    capsule.state = endQuestion(capsule.state, agentId, shown);
    void redraw();
  };
}

/** Handles an agent's request for a smaller or larger capsule. Agents can't hide it. */
export function overlayCommand({ agent, args }: ToolRequest): ToolOutcome {
  if (agent?.os_access === 'off')
    return {
      error: new Refusal(
        'Dieser Agent darf den Rechner nicht benutzen.',
        'This agent may not use this computer.',
      ),
    };
  const mode = typeof args === 'object' && args ? (args as { state?: unknown }).state : undefined;
  if (mode !== 'expanded' && mode !== 'minimized')
    return {
      error: new Refusal(
        "os_overlay: state muss 'expanded' oder 'minimized' sein. Ausblenden geht nicht, solange du den Rechner steuerst.",
        "os_overlay: state has to be 'expanded' or 'minimized'.",
      ),
    };
  if (!capsule.state.sessions.some(isLive)) {
    wished = { mode, at: Date.now() };
    const note = 'Gilt, sobald du den Bildschirm benutzt.';
    return { result: { ok: true, state: mode, visible: false, note } };
  }
  capsule.state = touch({ ...capsule.state, mode }, agent?.id ?? '', Date.now());
  void redraw();
  return { result: { ok: true, state: mode, visible: true } };
}

/** Stores the names and icons of agents from the main page. Agents that it no longer lists keep theirs. */
export function keepLooks(list: unknown): void {
  if (!Array.isArray(list)) return;
  if (capsule.looks.size > MOST_LOOKS) capsule.looks.clear();
  for (const entry of list.slice(0, LOOKS_AT_ONCE)) {
    if (typeof entry?.id !== 'string') continue;
    capsule.looks.set(entry.id, {
      name: short(entry.name, 80) ?? '',
      icon: short(entry.icon, 120),
      avatar_color: short(entry.avatar_color, 20),
      guide: entry.guide === true,
    });
  }
  void redraw();
}

const short = (value: unknown, most: number): string | null =>
  typeof value === 'string' ? value.slice(0, most) : null;

export function runEnded(agentId: string, runId: string | null): void {
  capsule.state = endRun(capsule.state, agentId, runId, Date.now());
  void redraw();
}

/** Notes an agent's status. A busy agent stays in the capsule even without steps; an idle one may have to leave. */
export function noteStatus(agentId: string, state: string): void {
  if (state === 'working' || state === 'waiting') capsule.busy.add(agentId);
  else if (capsule.busy.delete(agentId)) void redraw();
}

/** Forgets all statuses when the main page has restarted or shows another organisation: it no longer updates them. */
export function forgetStatuses(): void {
  capsule.busy.clear();
  void redraw();
}

export function overlaySetProgress(agentId: string, progress: AgentProgress | null): void {
  if (progress) capsule.progress.set(agentId, progress);
  else capsule.progress.delete(agentId);
  void redraw();
}

/** Sets which agents show hints on the stage. The capsule then offers to hide them. */
export function overlaySetHinting(agentIds: readonly string[]): void {
  const next = new Set(agentIds);
  if (next.size === capsule.hinting.size && agentIds.every((id) => capsule.hinting.has(id))) return;
  capsule.hinting = next;
  void redraw();
}
