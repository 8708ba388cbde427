/*
 * Shows one MCP server as a row with its logo, state, second line and next step. A click on the
 * row opens the server's panel, while the button only reports the step to the list, which carries
 * it out and says through `busy` when it is running. The row works out neither the status nor the
 * step itself.
 */
import type { McpLocalState } from '@shared/bolm-bridge';
import { shortAddress } from '@shared/mcp-address';
import { Button } from 'bolm-ui/button';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { openAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AreaRow } from '@/ui/area/area-row';
import { StatusPill } from '@/ui/module-status';
import { McpServerLogo } from './mcp-logo';
import {
  localEntry,
  type McpServerStatus,
  type McpStep,
  mcpNextStepLabel,
  mcpUsageText,
  toolsCountText,
} from './status';

interface McpServerRowProps {
  server: McpServer;
  status: McpServerStatus;
  local: McpLocalState | undefined;
  busy: boolean;
  onStep: (step: McpStep) => void;
}

/** Returns the row's second line: where the server runs, and details such as the number of its tools. */
function subText({ server, status, local }: McpServerRowProps): string {
  const { place, unreachable } = status;
  // Only online servers and those on this computer have an address to show. For the others this is
  // false, and the line starts with the device name instead.
  const address = place === 'remote' ? server.url : place === 'here' && localEntry(server, local)?.url;
  const device = server.device?.name ?? '';
  const detail = () => {
    // Leaves out the first sentence, because it names the address, which this line already contains.
    if (unreachable) return translate('mcp.local.unreachableHint').split('. ').slice(1).join('. ');
    if (place === 'offline' || place === 'elsewhere') return translate('arm.editElsewhere', { device });
    // Brings its own separator, because it is joined to the tool count as one part. It is left out
    // when no agent uses the server.
    const usage = server.agents?.length ? ` · ${mcpUsageText(server)}` : '';
    return toolsCountText(server.tools_count ?? 0) + usage;
  };
  // Drops empty parts, so a server without an address or device name doesn't start with a
  // separator.
  return [address ? shortAddress(address) : device, detail()].filter(Boolean).join(' · ');
}

export function McpServerRow(props: McpServerRowProps) {
  const { server, status, busy, onStep } = props;
  // Must match the key that results from `openAreaPanel('modules', …)` below; the server panel
  // compares with the same form before it closes.
  const current = useStore((state) => state.areaPanel === `modules:mcp:${server.id}`);
  // Used only when there is a step, since the button is left out otherwise.
  const label = mcpNextStepLabel(status.step);
  return (
    <AreaRow
      lead={<McpServerLogo server={server} />}
      title={server.name}
      label={`${server.name}: ${status.text}`}
      sub={subText(props)}
      current={current}
      onOpen={() => openAreaPanel('modules', `mcp:${server.id}`)}
      end={
        <>
          <StatusPill s={status} />
          {status.step && (
            <Button
              size="sm"
              loading={busy}
              aria-label={`${label}: ${server.name}`}
              onClick={() => onStep(status.step)}
            >
              {label}
            </Button>
          )}
        </>
      }
    />
  );
}
