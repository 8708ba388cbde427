import { DEVICE_WORD } from '../platform';
import { Refusal } from '../refusal';
import { getPermissions } from './permissions';
import { tooManyActions } from './rate-limit';
import { isReadTool, isTool, isViewTool, needsApprovalAlways } from './tools';

type ToolDecision = { decision: 'ask' | 'auto' } | { decision: 'denied'; reason: Refusal };

interface DecisionContext {
  /** The path is in a folder that the person opened to agents. */
  readAllowed?: boolean;
  /** The input would run as a shell command. */
  asShell?: boolean;
}

const denied = (...reason: ConstructorParameters<typeof Refusal>): ToolDecision => ({
  decision: 'denied',
  reason: new Refusal(...reason),
});

/** Decides by this computer's own rules, whatever the service has already checked. */
export function checkToolPermission(
  tool: string,
  access?: string,
  { readAllowed, asShell }: DecisionContext = {},
): ToolDecision {
  // The log shows the tool's name anyway.
  if (!isTool(tool)) return denied(`Unbekanntes Werkzeug: ${tool}`, 'Unknown tool.', 'Unbekanntes Werkzeug.');
  if (access === 'off')
    return denied(
      `Dieser Agent darf den ${DEVICE_WORD} nicht benutzen.`,
      'This agent may not use this computer.',
    );
  if (access === 'view' && !isViewTool(tool))
    return denied(
      `Dieser Agent darf den ${DEVICE_WORD} nur ansehen, nicht bedienen.`,
      'This agent may only look at this computer.',
    );

  const { level, maxActionsPerMinute: most } = getPermissions();
  if (tooManyActions(most))
    return denied(
      `Zu viele Aktionen (mehr als ${most} pro Minute). Kurz warten.`,
      `Too many actions (more than ${most} per minute).`,
      `Zu viele Aktionen (mehr als ${most} pro Minute).`,
    );

  if (level === 'supervised') return { decision: 'ask' };
  if (level === 'autonomous') return { decision: 'auto' };
  const asks = needsApprovalAlways(tool) || asShell || (isReadTool(tool) && !readAllowed);
  return { decision: asks ? 'ask' : 'auto' };
}
