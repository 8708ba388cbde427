import type { McpLocalState } from '@shared/bolm-bridge';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';

export const isLocalMcpAvailable = (local: McpLocalState | undefined): boolean =>
  Boolean(getBridge()?.mcpLocal) && local?.supported !== false;

/** The switch that lets agents reach MCP servers through this computer. */
export function LocalSwitch({ local }: { local: McpLocalState | undefined }) {
  const [busy, setBusy] = useState(false);
  const available = isLocalMcpAvailable(local);
  const device = local?.deviceName || translate('mcp.local.here');
  const change = (on: boolean) => {
    setBusy(true);
    // A failure needs no handling, because the switch shows the state that the application process reports.
    void getBridge()
      ?.mcpLocal.setEnabled(on)
      .catch(() => {})
      .finally(() => setBusy(false));
  };
  const text = () => {
    if (!available) return translate('arm.mcpLocalNone');
    return local?.enabled ? translate('arm.mcpLocalOn', { device }) : translate('arm.mcpLocalOff');
  };
  return (
    <div className="mcp-switch">
      <div>
        <b>{translate('arm.mcpLocal')}</b>
        <p>{text()}</p>
      </div>
      {available && local && (
        <Switch label={translate('arm.mcpLocal')} on={local.enabled} disabled={busy} onChange={change} />
      )}
    </div>
  );
}
