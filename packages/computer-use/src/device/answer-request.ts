import { type DeviceBlock, executeRequest } from '../executor/executor';
import { Refusal } from '../refusal';
import type { ToolOutcome, ToolRequest } from '../requests';

const BROKEN = new Refusal(
  'Auf diesem Gerät ist ein Fehler aufgetreten. Nicht erneut versuchen.',
  'Something went wrong on this device.',
);

/** Runs a request and returns the response for the service: a result, or an error text for the agent. */
export async function answerRequest(request: ToolRequest, deviceBlock: DeviceBlock) {
  const off = deviceBlock();
  const outcome: ToolOutcome = off
    ? { error: off }
    : await executeRequest(request, deviceBlock).catch((error) => {
        console.error('[Device] Auftrag fehlgeschlagen:', error);
        return { error: BROKEN };
      });
  return {
    tool_use_id: request.tool_use_id,
    tool: request.tool,
    session_id: request.session_id ?? null,
    ...('error' in outcome ? { error: outcome.error.message } : { result: outcome.result ?? null }),
  };
}
