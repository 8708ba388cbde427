/*
 * Saves how much approval a server's tools need, and draws the control for choosing it. The hook
 * shows a choice at once and sends it in a loop that runs one request at a time; the control
 * itself holds no state and gets the mode from its parent. That lets the parent use the same mode
 * elsewhere, for example in a list of tools.
 */
import { useRef, useState } from 'react';
import { MCP_APPROVAL_MODES, type McpApproval, type McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { keepMcpServer } from '@/store/agents/mcp-servers';
import { getApi } from '@/store/state';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { errorText } from '@/ui/errors';
import { SegmentedControl } from '@/ui/segmented-control';
import { isRiskyTool, mcpApprovalOf } from './status';

interface ApprovalControlProps {
  server: McpServer;
  mode: McpApproval;
  onChange: (mode: McpApproval) => void;
}

/** Changes which of a server's tools need approval. A choice made while another is being saved is saved afterwards. */
export function useApproval(server: McpServer, onError: (text: string) => void) {
  const [wanted, setWanted] = useState<McpApproval | null>(null);
  // The newest choice, or null when nothing is being saved. It is a ref because the running loop
  // must see choices made after it started, which a state value captured by its closure wouldn't
  // show.
  const latest = useRef<McpApproval | null>(null);
  const change = async (mode: McpApproval) => {
    const isSaving = latest.current !== null;
    latest.current = mode;
    setWanted(mode);
    onError('');
    if (isSaving) return;
    const api = getApi()!;
    // Fixed for the whole loop, so that a waiting choice still goes to the organisation it was
    // made in.
    const org = api.bolmOrg;
    // Runs until the mode last sent is also the newest. If 'never' is being sent and the person
    // picks 'risky' and then 'always', the next request sends 'always', and 'risky' is skipped.
    for (let sent: McpApproval | null = null; sent !== latest.current; ) {
      sent = latest.current;
      try {
        const answer = api.setMcpApproval(server.id, sent, org);
        // After a switch to another organisation, the server isn't in the list.
        await (api.bolmOrg === org ? keepMcpServer(answer) : answer);
      } catch (failure) {
        // A newer choice replaces the one that failed.
        if (sent === latest.current) onError(errorText(failure));
      }
    }
    latest.current = null;
    setWanted(null);
  };
  // Once saving ends, `wanted` is null and the mode comes from the server record again, so a
  // refused choice falls back to the stored one.
  return { mode: wanted ?? mcpApprovalOf(server), change };
}

export function ApprovalControl({ server: { tools = [] }, mode, onChange }: ApprovalControlProps) {
  const risky = { n: tools.filter(isRiskyTool).length, total: tools.length };
  return (
    <div className="mcp-ask">
      <AreaSectionHead>{translate('arm.askLabel')}</AreaSectionHead>
      <SegmentedControl
        label={translate('arm.askLabel')}
        size="sm"
        fill
        value={mode}
        onChange={onChange}
        options={MCP_APPROVAL_MODES.map((value) => ({ value, label: translate(`mcp.approval.${value}`) }))}
      />
      <p>{translate(`mcp.approval.hint.${mode}`, risky)}</p>
    </div>
  );
}
