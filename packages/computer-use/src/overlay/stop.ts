import type { OverlayStopResult } from '@shared/bolm-bridge';
import { net } from 'electron';
import { forPerson, NOT_SIGNED_IN } from '../refusal';
import { dependencies } from '../setup';
import { letRunsContinue, noteStopped } from '../stopped-runs';
import { capsule, overlayEvents, redraw } from './capsule';
import { VOICE_ID } from './rows';
import { type CapsuleSession, isLive, markStopping, markStopResult } from './sessions';

const PAGE_MS = 8000;
const SERVICE_MS = 15_000;

type Result = Omit<OverlayStopResult, 'id'> & {
  /** The service has refused to stop the agent, so it may continue. After other failures, it stays stopped here. */
  refused?: boolean;
};

let latest = 0;
const waiting = new Map<number, (result: Result) => void>();

const sessionOf = (agentId: string): CapsuleSession | undefined =>
  capsule.state.sessions.find((session) => session.agentId === agentId);

/** Returns the agent's runs on this computer, with null for one without an id. */
function runsHere(agentId: string, runId: string | null): (string | null)[] {
  const session = sessionOf(agentId);
  const runIds = [...(session?.runIds ?? []), ...(runId ? [runId] : [])];
  return runIds.length === 0 && session && isLive(session) ? [null] : runIds;
}

/** Ends what the agent does on this computer, before the service has responded. Returns the stopped runs. */
export function stopHere(agentId: string, runId: string | null): (string | null)[] {
  const runIds = runsHere(agentId, runId);
  for (const id of runIds) noteStopped(agentId, id);
  overlayEvents.emit('stopping', agentId);
  return runIds;
}

export const stopRefused = (agentId: string, runId: string | null): void =>
  letRunsContinue(agentId, runsHere(agentId, runId));

/** Stops an agent that works on this computer. Resolves once its row shows whether that worked. */
export async function overlayStop(agentId: string): Promise<void> {
  if (agentId === VOICE_ID) return void overlayEvents.emit('voice-stop');
  const session = sessionOf(agentId);
  if (!session || !isLive(session) || session.stopping) return;
  capsule.state = markStopping(capsule.state, agentId);
  const runIds = stopHere(agentId, null);
  void redraw();
  const { ok, error, refused } = await askToStop(agentId);
  if (refused) letRunsContinue(agentId, runIds);
  // The agent has started another task in the meantime.
  if (sessionOf(agentId)?.startedAt !== session.startedAt) return;
  capsule.state = markStopResult(capsule.state, agentId, ok, error ?? null, Date.now());
  await redraw();
}

/** Stops an agent through the main page, which shows that immediately. If the page doesn't answer, asks the service. */
export async function askToStop(agentId: string): Promise<Result> {
  const page = dependencies().host.getBolmWindow()?.webContents;
  const answer = page && !page.isLoading() ? await askPage(agentId) : null;
  return answer ?? askService(agentId);
}

function askPage(agentId: string): Promise<Result | null> {
  const id = ++latest;
  return new Promise((settle) => {
    const timer = setTimeout(() => {
      waiting.delete(id);
      settle(null);
    }, PAGE_MS);
    waiting.set(id, (result) => {
      clearTimeout(timer);
      waiting.delete(id);
      settle(result);
    });
    dependencies().host.sendTo('main', 'bolm:overlay-stop', { id, agentId });
  });
}

/** Handles the main page's answer to a Stop. A late answer is ignored. */
export const pageAnswered = ({ id, ...result }: OverlayStopResult): void => waiting.get(id)?.(result);

async function askService(agentId: string): Promise<Result> {
  const { apiUrl, getToken } = dependencies().host;
  const token = getToken();
  if (!token) return { ok: false, error: forPerson(NOT_SIGNED_IN) };
  try {
    const response = await net.fetch(`${apiUrl}/bolm/agents/${encodeURIComponent(agentId)}/stop`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      redirect: 'error',
      credentials: 'omit',
      signal: AbortSignal.timeout(SERVICE_MS),
    });
    if (response.ok) return { ok: true };
    return { ok: false, error: await reasonOf(response), refused: response.status < 500 };
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : String(error) };
  }
}

async function reasonOf(response: Response): Promise<string> {
  const body = (await response.json().catch(() => null)) as { detail?: unknown } | null;
  return typeof body?.detail === 'string' && body.detail ? body.detail : `HTTP ${response.status}`;
}
