/*
 * Asks the server for an archive link and opens it outside the app, turning a failure into an
 * error with a translated message.
 */
import { toApiError } from '@/lib/api/api-error';
import { type TextKey, translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { getApi } from '@/store/state';

const REASONS: Record<string, TextKey> = {
  no_workspace: 'data.workspaceNone',
  not_member: 'data.workspaceNotMember',
  workspace_unavailable: 'data.workspaceDown',
};
const UNAVAILABLE = 503;

/** Downloads all files that the agents use in a context. Throws an error with the text to show. */
export async function openWorkspaceArchive(orgId: string | null, contextName: string): Promise<void> {
  try {
    const { url } = await getApi()!.workspaceArchiveLink(orgId);
    openUrlExternally(url);
  } catch (reason) {
    const { code = '', status } = toApiError(reason);
    // The own-property check keeps a code such as "constructor" from finding an inherited member.
    // A known code wins over the status; 503 matters only without one.
    const known = Object.hasOwn(REASONS, code) ? REASONS[code] : undefined;
    const key = known ?? (status === UNAVAILABLE ? 'data.workspaceDown' : 'data.workspaceError');
    throw new Error(translate(key, { ctx: contextName }));
  }
}
