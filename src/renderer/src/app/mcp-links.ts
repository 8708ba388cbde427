import { afterPause } from '@/lib/writing';
import { isMcpServerUnused } from '@/rules/mcp-servers';
import { loadMcpServers, mcpServersAwaitingSignIn, openMcpAssign } from '@/store/mcp-servers';
import { getState } from '@/store/state';

const SIGNED_IN = /^zavi-bolm:\/\/mcp\/([\w-]+)\?(?:.*&)?status=ok(?:&|$)/i;

/** The way back from a sign-in in the browser. Any web page can open such a link: what counts is the list. */
export async function followMcpLink(link: string): Promise<void> {
  await loadMcpServers();
  const id = SIGNED_IN.exec(link)?.[1];
  // A dialog that waits for it goes on by itself.
  if (!id || mcpServersAwaitingSignIn.has(id)) return;
  const server = getState().mcpServers?.find((each) => each.id === id);
  if (server?.state === 'ok' && isMcpServerUnused(server))
    afterPause(() => openMcpAssign(id, 'afterConnect'));
}
