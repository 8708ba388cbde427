import { recordOf, textOf } from 'bolm-ui/fields';
import { ApiError } from '@/lib/api/api-error';
import type { RuntimeAck } from '@/lib/api/organisations';
import { currentLang, translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import './texts';

/** Returns whether a runtime works outside the service, with a member's own subscription. */
export const isExternalRuntime = (runtime: string | null | undefined): boolean =>
  runtime === 'claude_code' || runtime === 'codex';

/** Returns null unless the request failed because the organisation hasn't confirmed external runtimes yet. */
export function runtimeAckRequired(failure: unknown): { runtime: string; message: string } | null {
  if (!(failure instanceof ApiError) || failure.code !== 'runtime_ack_required') return null;
  return { runtime: textOf(recordOf(failure.detail).runtime), message: failure.message };
}

/** Confirms the text for the organisation. If it has changed, reloads it and throws, so that the person rereads it. */
export async function saveRuntimeAck(
  orgId: string,
  version: unknown,
  reload: () => Promise<unknown>,
): Promise<RuntimeAck> {
  try {
    return await getApi()!.acknowledgeRuntimes(orgId, version);
  } catch (failure) {
    const changed =
      failure instanceof ApiError && failure.status === 409 && failure.code === 'runtime_ack_version';
    if (!changed) throw failure;
    await reload();
    throw new Error(translate('rack.changed'));
  }
}

/** Returns the text to confirm, in the page's language if the service provides it. */
export function runtimeAckText({ text }: RuntimeAck): string {
  const { de, en } = text ?? {};
  return (currentLang() === 'en' && en) || de || en || '';
}
