import { getDeviceState } from 'computer-use/device-link';
import { z } from 'zod';
import { t } from '../../texts/t';
import { voiceLog } from '../voice-log';
import { fallbackTarget, fixedTarget } from './recipients';
import { HttpError, type TalkService } from './service';
import { type Recipient, talk } from './state';

const chosen = z.object({ agent_id: z.string().min(1), name: z.string().catch('') });
const listed = z.object({
  id: z.string(),
  name: z.string().catch(''),
  kind: z.string().nullish().catch(null),
  setup_done: z.boolean().nullish().catch(null),
});

/** Returns the agent that the person has chosen, or else the one that the service finds for these words. */
export async function chooseRecipient(service: TalkService, text: string): Promise<Recipient> {
  const found =
    fixedTarget(talk.settings.target, service.agents) ??
    (await askWhoFits(service, text)) ??
    fallbackTarget(service.agents) ??
    (await onlyOne(service));
  if (!found) throw new Error(t('talk.noAgent'));
  return { id: found.id, name: found.name };
}

async function askWhoFits(service: TalkService, text: string): Promise<Recipient | null> {
  const { enabled, deviceId } = getDeviceState();
  try {
    const answer = await service.ask('POST', '/bolm/voice/target', {
      text,
      ...(enabled && deviceId && { device_id: deviceId }),
    });
    const { data } = chosen.safeParse(answer);
    if (!data) return null;
    const known = service.agents.find(({ id }) => id === data.agent_id);
    return { id: data.agent_id, name: data.name || known?.name || '' };
  } catch (error) {
    if (error instanceof HttpError && error.code === 'no_agent') throw new Error(t('talk.noAgent'));
    if (error instanceof HttpError && error.status === 401) throw error;
    voiceLog(`talk: voice target unavailable (${(error as Error).message || 'error'}) -> fallback`);
    return null;
  }
}

/**
 * Returns the guide until the setup is done, after that the only agent; null if there are several or none. Requests the
 * agents from the service, because the main page may not have sent them yet.
 */
async function onlyOne(service: TalkService): Promise<Recipient | null> {
  const answer = await service.askAgain('GET', '/bolm/agents');
  const agents = (Array.isArray(answer) ? answer : []).flatMap((entry) => listed.safeParse(entry).data ?? []);
  const others = agents.filter(({ kind }) => kind !== 'guide');
  const guide = agents.find(({ kind, setup_done }) => kind === 'guide' && setup_done !== true);
  return guide ?? (others.length === 1 ? (others[0] ?? null) : null);
}
