import { afterTypingPause } from '@/lib/writing';
import { isMcpServerUnused } from '@/rules/mcp-servers';
import { loadMcpServers, mcpServersAwaitingSignIn, openMcpAssign } from '@/store/agents/mcp-servers';
import { getState } from '@/store/state';

const SIGNED_IN = /^zavi-bolm:\/\/mcp\/([\w-]+)\?(?:.*&)?status=ok(?:&|$)/i;

/**
 * Handles the link that leads back to the app after a sign-in in the browser. Any web page can open such a link, so
 * only the server list of the service shows whether the sign-in has succeeded.
 */
export async function followMcpLink(link: string): Promise<void> {
  await loadMcpServers();
  const id = SIGNED_IN.exec(link)?.[1];
  // If a dialog is waiting for the sign-in, it continues by itself.
  if (!id || mcpServersAwaitingSignIn.has(id)) return;
  const server = getState().mcpServers?.find((each) => each.id === id);
  if (server?.state === 'ok' && isMcpServerUnused(server))
    afterTypingPause(() => openMcpAssign(id, 'afterConnect'));
}
