import { DEVICE_WORD } from '../platform';
import { getPermissions } from './permissions';
import { tooManyActions } from './rate-limit';
import { isReadTool, isTool, isViewTool, needsApprovalAlways } from './tools';

type ToolDecision = { decision: 'ask' | 'auto' } | { decision: 'denied'; reason: string };

interface DecisionContext {
  /** The path lies in a folder that the person opened to agents. */
  readAllowed?: boolean;
  /** The keys run as a shell command. */
  asShell?: boolean;
}

const denied = (reason: string): ToolDecision => ({ decision: 'denied', reason });

/** This computer decides by its own rules, whatever the service has checked before. */
export function checkToolPermission(
  tool: string,
  access?: string,
  { readAllowed, asShell }: DecisionContext = {},
): ToolDecision {
  if (!isTool(tool)) return denied(`Unbekanntes Werkzeug: ${tool}`);
  if (access === 'off') return denied(`Dieser Agent darf den ${DEVICE_WORD} nicht benutzen.`);
  if (access === 'view' && !isViewTool(tool))
    return denied(`Dieser Agent darf den ${DEVICE_WORD} nur ansehen, nicht bedienen.`);

  const { level, maxActionsPerMinute: most } = getPermissions();
  if (tooManyActions(most)) return denied(`Zu viele Aktionen (mehr als ${most} pro Minute). Kurz warten.`);

  if (level === 'supervised') return { decision: 'ask' };
  if (level === 'autonomous') return { decision: 'auto' };
  const asks = needsApprovalAlways(tool) || asShell || (isReadTool(tool) && !readAllowed);
  return { decision: asks ? 'ask' : 'auto' };
}
