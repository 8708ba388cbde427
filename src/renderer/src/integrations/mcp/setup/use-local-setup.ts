import { shortAddress } from '@shared/mcp-address';
import { useRef, useState } from 'react';
import { ApiError, toApiError } from '@/lib/api/api-error';
import type { McpServer, McpTool } from '@/lib/records/mcp-servers';
import { hasText, translate } from '@/lib/texts/translate';
import { keepMcpServer, loadMcpServers, watchForMcpServer } from '@/store/agents/mcp-servers';
import { getApi, getBridge } from '@/store/state';
import { errorText } from '@/ui/errors';
import { localMcpErrorText } from '../status';
import { draftOf, type SetupForm, type Target, testKey } from './form';

export interface Note {
  text: string;
  detail?: string;
}

interface Tested {
  key: string;
  tools: McpTool[];
}

/** Returns the text for a failure. The bridge wraps the application process's error, whose last word is its code. */
function failureText(failure: unknown, address: string): string {
  const code = failure instanceof Error ? (/\w+$/.exec(failure.message)?.[0] ?? '') : '';
  const isCode = !(failure instanceof ApiError) && hasText(`mcp.local.err.${code}`);
  return isCode ? localMcpErrorText(code, address) : errorText(failure);
}

interface LocalSetup {
  form: SetupForm;
  /** Null if the server isn't a local one. */
  target: Target | null;
  server: McpServer | undefined;
  /** Whether the person still wants the server, that is, hasn't closed the dialog. */
  isWanted: () => boolean;
  onName: (name: string) => void;
  onNote: (note: Note | null) => void;
  /** Called when the server couldn't be saved. */
  onFailed: (failure: Note) => void;
}

/** Tests a local server, and saves it both on this computer and at the service. */
export function useLocalSetup({ form, target, server, isWanted, onName, onNote, onFailed }: LocalSetup) {
  const [testing, setTesting] = useState(false);
  const [tested, setTested] = useState<Tested | null>(null);
  const draft = target && draftOf(form, target);
  const key = draft && testKey(draft);
  /** Finds the server that an earlier attempt has created, if its response got lost. */
  const lost = useRef<ReturnType<typeof watchForMcpServer>>(undefined);
  const current = useRef(key);
  current.current = key;
  const isTested = tested !== null && tested.key === key;

  const test = async (): Promise<{ tools: McpTool[]; name: string } | null> => {
    const bridge = getBridge()?.mcpLocal;
    if (!bridge || !draft || !key) return null;
    onNote(null);
    setTesting(true);
    // If the person edits the form during the test, its result no longer applies.
    const isCurrent = () => current.current === key;
    try {
      const found = await bridge.test({ draft, id: server?.id ?? null });
      if (found.ok) {
        const name = form.name.trim() || found.serverName || shortAddress(draft.url);
        setTested({ key, tools: found.tools });
        if (isCurrent()) onName(name);
        return isCurrent() ? { tools: found.tools, name } : null;
      }
      setTested(null);
      const detail = found.code === 'not_mcp' || found.code === 'timeout' ? found.detail : undefined;
      if (isCurrent()) onNote({ text: localMcpErrorText(found.code, draft.url), detail });
    } catch (failure) {
      if (isCurrent()) onNote({ text: errorText(failure) });
    } finally {
      setTesting(false);
    }
    return null;
  };

  /** Returns the saved server. If it couldn't be saved, it reports why and returns null. */
  const save = async (): Promise<McpServer | null> => {
    const bridge = getBridge()?.mcpLocal;
    const api = getApi();
    if (!bridge || !api || !draft) return null;
    const found = isTested ? { tools: tested.tools, name: draft.name } : await test();
    const givenUp = () => {
      if (!isWanted()) onFailed({ text: translate('mcp.local.notSaved') });
      return !isWanted();
    };
    if (givenUp() || !found) return null;
    const { tools, name } = found;
    try {
      const { enabled, online, linkId: link_id } = await bridge.prepare();
      if (givenUp()) return null;
      if (!enabled || !online) throw new Error(enabled ? 'offline' : 'disabled');
      const known = server ?? (await lost.current?.());
      if (known) {
        await bridge.save({ id: known.id, draft: { ...draft, name } });
        const saved = await keepMcpServer(api.setLocalMcpTools(known.id, { link_id, tools }));
        return name === saved.name ? saved : await keepMcpServer(api.renameMcpServer(known.id, name));
      }
      const find = watchForMcpServer(({ device }) => device?.id === link_id);
      const made = await api.createLocalMcpServer({ link_id, name, tools }).catch((failure) => {
        if (!toApiError(failure).refused) lost.current = find;
        throw failure;
      });
      try {
        await bridge.save({ id: made.id, draft: { ...draft, name } });
      } catch (failure) {
        await api.deleteMcpServer(made.id).catch(() => {});
        throw failure;
      }
      return await keepMcpServer(Promise.resolve(made));
    } catch (failure) {
      onFailed({ text: failureText(failure, draft.url) });
      // The server may have been created although the response got lost.
      void loadMcpServers();
      return null;
    }
  };

  return { testing, tested: isTested ? tested : null, changed: tested !== null && !isTested, test, save };
}
