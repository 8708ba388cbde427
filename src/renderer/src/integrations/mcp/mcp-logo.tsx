/*
 * Draws the logo of an MCP server. The server's own icon comes first, then the icon of a known
 * module that matches its name or host, and last a plain mark with a code or globe symbol.
 */
import { Icon } from 'bolm-ui/icon';
import type { McpServer } from '@/lib/records/mcp-servers';
import type { ModuleLook } from '@/lib/records/modules';
import { useStore } from '@/store/state';
import { ModuleIcon } from '@/ui/module-icon';

/** Finds a module with the same name or host as an online server without an icon, to show the module's icon instead. */
function knownIcon(
  { icon, location, name, url }: McpServer,
  icons: Record<string, ModuleLook>,
): string | undefined {
  if (icon || location === 'local') return undefined;
  const host =
    url && URL.canParse(url) ? new URL(url).host.replace(/^(mcp|api|www)\./, '').split('.')[0] : '';
  // The name is tried before the host, and a module counts only if it has an icon.
  return [name.trim(), host].map((key) => key?.toLowerCase()).find((key) => key && icons[key]?.icon);
}

export function McpServerLogo({ server, size = 22 }: { server: McpServer; size?: number }) {
  const known = useStore(({ moduleIcons }) => knownIcon(server, moduleIcons));
  const mark = (
    <span className="mcp-mark" style={{ width: size, height: size }}>
      <Icon name={server.location === 'local' ? 'code' : 'globe'} size={size >= 32 ? 24 : 16} />
    </span>
  );
  if (!server.icon && !known) return mark;
  return (
    <ModuleIcon
      name={known ?? server.module_name}
      icon={server.icon}
      size={size}
      box={size}
      fallback={mark}
    />
  );
}
