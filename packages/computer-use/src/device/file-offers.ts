import type { DownloadSaveResult } from '@shared/bolm-bridge';
import { serviceNow } from '@shared/service-clock';
import { getPermissions } from '../policy/permissions';
import { dependencies } from '../setup';

const MAX_AGE_MS = 600_000;

/** A file that an agent has sent to this computer. */
interface FileOffer {
  message_id: string;
  attachment: { url: string; name?: unknown };
  agent?: { id?: unknown; name?: unknown; os_access?: unknown };
  created_at?: unknown;
}

/**
 * Saves an agent's file without a click if the person's permissions allow that; otherwise a card in the chat asks them.
 * Returns the id of the file's message if the file was newly saved.
 */
export async function takeFileOffer(data: unknown, enabled: boolean): Promise<string | null> {
  const offer = data as FileOffer | null;
  if (typeof offer?.message_id !== 'string' || typeof offer.attachment?.url !== 'string') return null;
  const { host, autoSaveAllowed, saveToDownloads } = dependencies();
  const { agent, attachment, message_id: messageId } = offer;
  const osAccess = String(agent?.os_access);
  if (!autoSaveAllowed({ enabled, osAccess, level: getPermissions().level })) return null;
  // The service repeats offers after a disconnect. An old one needs a click.
  if (serviceNow() - Date.parse(String(offer.created_at)) > MAX_AGE_MS) return null;
  const saved: DownloadSaveResult = await saveToDownloads(
    {
      messageId,
      url: host.apiUrl + attachment.url,
      name: typeof attachment.name === 'string' ? attachment.name : '',
      agentId: typeof agent?.id === 'string' ? agent.id : null,
      agentName: typeof agent?.name === 'string' ? agent.name : null,
    },
    'auto',
  );
  return saved.saved && !saved.already ? messageId : null;
}
