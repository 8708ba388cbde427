import { recordOf, textOf } from 'bolm-ui/fields';
import { ApiError } from '@/lib/api/api-error';
import type { RuntimeAck } from '@/lib/api/organisations';
import { currentLang, translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import './texts';

/** These think with a member's own subscription, outside the service. */
export const isExternalRuntime = (runtime: string | null | undefined): boolean =>
  runtime === 'claude_code' || runtime === 'codex';

/** What the service says when the organisation hasn't confirmed outside runtimes yet; null for any other failure. */
export function runtimeAckRequired(failure: unknown): { runtime: string; message: string } | null {
  if (!(failure instanceof ApiError) || failure.code !== 'runtime_ack_required') return null;
  return { runtime: textOf(recordOf(failure.detail).runtime), message: failure.message };
}

/** A text that changed meanwhile is loaded and has to be read and confirmed anew. */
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

/** The text to confirm, in the page's language where the service has it. */
export function runtimeAckText({ text }: RuntimeAck): string {
  const { de, en } = text ?? {};
  return (currentLang() === 'en' && en) || de || en || '';
}
