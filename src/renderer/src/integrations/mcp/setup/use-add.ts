import { shortAddress } from '@shared/mcp-address';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { openMcpAssign, upsertMcpServer } from '@/store/agents/mcp-servers';
import { useIsMounted } from '@/ui/use-is-mounted';
import { canSignIn, firstForm, type SetupForm, withFoundName } from './form';
import { useConnect, wantsOwnClient } from './use-connect';
import { useProbe } from './use-probe';

export interface AddProps {
  /** The server to sign in to again. Without it, the dialog adds a new one. */
  server?: McpServer;
  /** The initial address of a new server. */
  address?: string;
  onClose: () => void;
  onDone?: (server: McpServer) => void;
  /** Whether the person is asked which agents can use the new server once it is connected. */
  assignAgents?: boolean;
}

/** `remote` means that the text comes from the server itself, which may have sent none. */
interface Failure {
  text: string;
  remote?: boolean;
}

/** Returns the state and the actions of the dialog that connects an online MCP server. */
export function useAdd({ server, address = '', onClose, onDone, assignAgents = true }: AddProps) {
  const [form, setForm] = useState(() => ({ ...firstForm(server), ...(!server && { address }) }));
  /** The address that the service checks. It is set only when the person has finished entering it. */
  const [asked, setAsked] = useState(server ? '' : address.trim());
  const [written, setWritten] = useState(false);
  const [connecting, setConnecting] = useState(false);
  const [error, setError] = useState<Failure | null>(null);
  const [done, setDone] = useState<McpServer | null>(null);
  const isOpen = useIsMounted();
  const running = useRef(false);
  const change = (patch: Partial<SetupForm>) => setForm((now) => ({ ...now, ...patch }));

  /** Shows a failure in the dialog, or in a toast if the dialog has closed. */
  const failed = (failure: Failure) => {
    if (isOpen()) return setError(failure);
    showToast({
      title: server?.name ?? shortAddress(form.address),
      description: failure.text || translate('mcp.state.error'),
      tone: 'error',
    });
  };

  const probing = useProbe(
    asked || null,
    ({ url, auth, oauth, suggested_name }) =>
      setForm((now) =>
        withFoundName(
          { ...now, address: url, auth, ownClient: auth === 'oauth' && oauth?.dcr === false },
          suggested_name,
        ),
      ),
    0,
  );

  const { signIn, connect } = useConnect(server, {
    onConnected(connected) {
      // Opens no other dialog if the person has closed this one, because they are busy with something else.
      if (!isOpen()) return;
      upsertMcpServer(connected);
      onDone?.(connected);
      if (server || !assignAgents) return setDone(connected);
      onClose();
      openMcpAssign(connected.id, 'afterConnect');
    },
    onServerError: (detail) => failed({ text: detail ?? '', remote: true }),
    onFailed(text) {
      failed({ text });
      if (wantsOwnClient(text)) change({ ownClient: true });
    },
    isOpen,
  });

  const submit = async () => {
    // A second click can arrive before the button is rendered as busy.
    if (running.current) return;
    running.current = true;
    setError(null);
    setConnecting(true);
    await connect(form, form.address.trim());
    running.current = false;
    setConnecting(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, since only a key would need the person's input
  useEffect(() => {
    if (server && form.auth !== 'header') void submit();
  }, []);

  const entered = form.address.trim();
  return {
    form,
    probing,
    connecting,
    signIn,
    error,
    done,
    /** Whether closing the dialog would lose entries. */
    written: written && !connecting && !signIn.waiting && !done,
    change: (patch: Partial<SetupForm>) => {
      setWritten(true);
      change(patch);
    },
    changeAddress: (next: string) => {
      setWritten(true);
      setAsked('');
      change({ address: next });
    },
    /** Checks the address when the person leaves its field or presses Enter. */
    probe: () => {
      if (!entered || entered === probing.probe?.url) return;
      setError(null);
      if (entered === asked && probing.error) probing.probeNow();
      else setAsked(entered);
    },
    canSubmit:
      !connecting &&
      !probing.busy &&
      entered !== '' &&
      (server !== undefined || probing.probe !== null) &&
      canSignIn(form, probing.probe),
    submit: () => void submit(),
  };
}

export type Add = ReturnType<typeof useAdd>;
