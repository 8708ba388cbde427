import { detectInput, shortAddress } from '@shared/mcp-address';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { useLocalMcpState } from '@/modules/use-local-mcp';
import { openMcpAssign } from '@/store/agents/mcp-servers';
import { useIsMounted } from '@/ui/use-is-mounted';
import { isLocalMcpAvailable } from '../local-switch';
import { localEntry } from '../status';
import {
  canSignIn,
  firstForm,
  hasKey,
  modeOf,
  type SetupForm,
  type Target,
  targetOf,
  withAddress,
  withFoundName,
} from './form';
import { useConnect, wantsOwnClient } from './use-connect';
import { type Note, useLocalSetup } from './use-local-setup';
import { useProbe } from './use-probe';

export interface SetupProps {
  /** The local server to edit, or the online one to sign in to again. Without it, the dialog adds a new server. */
  server?: McpServer;
  onClose: () => void;
}

/** Returns the state and the actions of the dialog that sets up an MCP server. */
export function useSetup({ server, onClose }: SetupProps) {
  const mode = modeOf(server);
  const local = useLocalMcpState();
  const [form, setForm] = useState(() => firstForm(server));
  const [note, setNote] = useState<Note | null>(null);
  const [saving, setSaving] = useState(false);
  const [written, setWritten] = useState(false);
  const isOpen = useIsMounted();
  const running = useRef(false);
  const change = (patch: Partial<SetupForm>) => setForm((now) => ({ ...now, ...patch }));
  /** Shows a failure in the dialog, or in a toast if the dialog has closed. */
  const failed = (failure: Note) => {
    if (isOpen()) setNote(failure);
    else
      showToast({
        title: server?.name ?? shortAddress(target?.url ?? ''),
        description: failure.text,
        tone: 'error',
      });
  };
  const nameIfNone = (name?: string) => setForm((now) => withFoundName(now, name));

  // Fills in what is stored on this computer about the server, once the application process has sent it.
  const [prefilled, setPrefilled] = useState(mode !== 'edit');
  if (!prefilled && local && server) {
    const entry = localEntry(server, local);
    const [header, ...others] = entry?.headerKeys ?? [];
    setPrefilled(true);
    setForm({
      ...form,
      address: entry?.url ?? form.address,
      ...(header && { auth: 'header', headerName: header, keptHeader: header }),
      others: Object.fromEntries(others.map((name) => [name, null])),
    });
  }

  const input = detectInput(form.address);
  const online: Target | null =
    mode === 'reconnect' ? { name: '', kind: 'remote', url: server?.url ?? '' } : null;
  const entered = targetOf(form, input);
  // When a local server is edited, any address counts as a local one. The test then reports what is wrong with it.
  const target = online ?? (entered && mode === 'edit' ? { ...entered, kind: 'url' } : entered);
  const isLocal = target?.kind === 'url';
  const unavailable = isLocal && !isLocalMcpAvailable(local);
  const switchedOff = isLocal && !unavailable && local?.enabled === false;
  const usable = target !== null && !unavailable && !switchedOff;

  const probing = useProbe(mode !== 'reconnect' && target?.kind === 'remote' ? target.url : null, (probe) => {
    change({ auth: probe.auth, ownClient: probe.auth === 'oauth' && probe.oauth?.dcr === false });
    nameIfNone(probe.suggested_name);
  });
  const localSetup = useLocalSetup({
    form,
    target: isLocal ? target : null,
    server,
    isWanted: isOpen,
    onName: nameIfNone,
    onNote: setNote,
    onFailed: failed,
  });

  const finish = (connected: McpServer, toast: string) => {
    // Opens no other dialog if the person has closed this one, because they are busy with something else.
    if (!isOpen()) return;
    if (toast) showToast({ title: toast });
    onClose();
    if (mode === 'add') openMcpAssign(connected.id, 'afterConnect');
  };
  const connected = (it: McpServer) => finish(it, translate('modmgr.connectedToast', { name: it.name }));
  const serverError = (detail?: string | null) =>
    failed({ text: translate('mcp.state.error'), detail: detail ?? undefined });
  const { signIn, connect } = useConnect(server, {
    onConnected: connected,
    onServerError: serverError,
    onFailed: (text) => {
      failed({ text });
      if (wantsOwnClient(text)) change({ ownClient: true });
    },
    isOpen,
  });

  const save = async () => {
    const saved = await localSetup.save();
    if (saved) finish(saved, mode === 'edit' ? translate('arm.saved') : '');
  };

  const submit = async () => {
    // A second click can arrive before the button is rendered as busy.
    if (running.current) return;
    running.current = true;
    setNote(null);
    setSaving(true);
    if (isLocal) await save();
    else if (target) await connect(form, target.url, probing.probe?.url);
    running.current = false;
    setSaving(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, since only a key would need the person's input
  useEffect(() => {
    if (mode === 'reconnect' && form.auth !== 'header') void submit();
  }, []);

  const { testing } = localSetup;
  const ready = isLocal
    ? prefilled
    : !probing.busy && (mode === 'reconnect' || probing.probe !== null) && canSignIn(form, probing.probe);

  return {
    mode,
    form,
    /** Whether closing the dialog would lose entries. Those that are being saved aren't lost. */
    written: written && !saving && !signIn.waiting,
    change: (patch: Partial<SetupForm>) => {
      setWritten(true);
      change(patch);
    },
    changeAddress: (next: Pick<SetupForm, 'address' | 'pick'>) => {
      setNote(null);
      setWritten(true);
      setForm((now) => withAddress(now, next));
    },
    input,
    target,
    host: shortAddress(target?.url ?? ''),
    isLocal,
    unavailable,
    switchedOff,
    usable,
    prefilled,
    probing,
    local: localSetup,
    signIn,
    note,
    saving,
    hasKey: hasKey(form),
    canSubmit: usable && ready && !saving && !testing,
    submit: () => void submit(),
  };
}

export type Setup = ReturnType<typeof useSetup>;
