/*
 * Shows the switches for this computer's MCP servers and a button that leaves the settings for the
 * MCP tab. The switch positions come from the local MCP state, and the server count from the
 * store. A click goes through the bridge, and both switches are locked until that request has
 * settled.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useLocalMcpState } from '@/modules/use-local-mcp';
import { getBridge, useStore } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { SettingsCard, SettingsGroupHead } from '@/ui/settings-rows';
import { openModulesTab } from '@/ui/window-events';
import { SwitchField } from './switch-field';

const countText = (n: number): string =>
  n === 0 ? translate('mac.mcpLocalCount0') : translate('mac.mcpLocalCount', { n });

/** Settings for this computer's MCP servers. The switches take effect immediately, without the page's save button. */
export function LocalMcpSection() {
  const local = useLocalMcpState();
  const [busy, setBusy] = useState(false);
  // Stays undefined until the store has its server list, and the heading then shows no count
  // instead of a zero. Only local servers linked to this very computer count.
  const count = useStore(
    ({ mcpServers }) =>
      mcpServers?.filter(({ location, device }) => location === 'local' && device?.id === local?.linkId)
        .length,
  );
  const bridge = getBridge()?.mcpLocal;
  // This return has to come after the hooks above, since React needs the same hooks in each
  // render.
  if (!bridge || !local) return null;

  // Takes a request that is already running. A failure is swallowed, and the switch keeps showing
  // the value from `local`, not the one that was clicked.
  const change = (request: Promise<unknown>) => {
    setBusy(true);
    void request.catch(() => {}).finally(() => setBusy(false));
  };
  return (
    <>
      <SettingsGroupHead
        sub={count === undefined ? undefined : countText(count)}
        end={
          <Button
            size="sm"
            variant="ghost"
            iconEnd="arrowRight"
            onClick={() => leaveSettings(() => openModulesTab('mcp'))}
          >
            {translate('mac.mcpLocalOpen')}
          </Button>
        }
      >
        {translate('dev1.mcp')}
      </SettingsGroupHead>
      <SettingsCard>
        <SwitchField
          title={translate('dev1.mcpOn')}
          label={translate('mac.mcpLocal')}
          sub={translate(local.enabled ? 'dev1.mcpOnSub' : 'mac.mcpLocalOffHint')}
          on={local.enabled}
          disabled={busy}
          onChange={(on) => change(bridge.setEnabled(on))}
        />
        <SwitchField
          title={translate('dev1.awake')}
          sub={translate('dev1.awakeSub')}
          on={local.keepAwake}
          disabled={busy || !local.enabled}
          onChange={(on) => change(bridge.setKeepAwake(on))}
        />
      </SettingsCard>
    </>
  );
}
