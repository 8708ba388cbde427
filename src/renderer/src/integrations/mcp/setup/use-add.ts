import { shortAddress } from '@shared/mcp-address';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { openMcpAssign, upsertMcpServer } from '@/store/mcp-servers';
import { useStillHere } from '@/ui/use-still-here';
import { canSignIn, firstForm, type SetupForm, withFoundName } from './form';
import { useConnect, wantsOwnClient } from './use-connect';
import { useProbe } from './use-probe';

export interface AddProps {
  /** Signs in to this one again; without one, adds one. */
  server?: McpServer;
  /** To begin with, when one is added. */
  address?: string;
  onClose: () => void;
  onDone?: (server: McpServer) => void;
  /** Lets the person choose next which agents use the new server. */
  assignAgents?: boolean;
}

/** `remote`: in the server's own words, or none. */
interface Failure {
  text: string;
  remote?: boolean;
}

/** State and actions of the dialog that connects a server of the internet by its address. */
export function useAdd({ server, address = '', onClose, onDone, assignAgents = true }: AddProps) {
  const [form, setForm] = useState(() => ({ ...firstForm(server), ...(!server && { address }) }));
  /** The address that the person has finished; the service is asked about no other. */
  const [asked, setAsked] = useState(server ? '' : address.trim());
  const [written, setWritten] = useState(false);
  const [connecting, setConnecting] = useState(false);
  const [error, setError] = useState<Failure | null>(null);
  const [done, setDone] = useState<McpServer | null>(null);
  const isOpen = useStillHere();
  const running = useRef(false);
  const change = (patch: Partial<SetupForm>) => setForm((now) => ({ ...now, ...patch }));

  /** Once the dialog has closed, only a toast can say that nothing came of it. */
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
      // Whoever has closed the dialog is busy with something else.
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
    // Two presses can come before the first is drawn.
    if (running.current) return;
    running.current = true;
    setError(null);
    setConnecting(true);
    await connect(form, form.address.trim());
    running.current = false;
    setConnecting(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: once; a server that wants no key needs nothing else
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
    /** Closing would lose it. */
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
    /** The person has left the field, or pressed Enter in it. */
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
