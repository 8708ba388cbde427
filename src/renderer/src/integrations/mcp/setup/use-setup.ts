import { detectInput, shortAddress } from '@shared/mcp-address';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { useLocalMcpState } from '@/modules/use-local-mcp';
import { openMcpAssign } from '@/store/mcp-servers';
import { useStillHere } from '@/ui/use-still-here';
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
  /** Edits a local one, signs in to another one again; without one, adds one. */
  server?: McpServer;
  onClose: () => void;
}

/** State and actions of the way to a working MCP server. */
export function useSetup({ server, onClose }: SetupProps) {
  const mode = modeOf(server);
  const local = useLocalMcpState();
  const [form, setForm] = useState(() => firstForm(server));
  const [note, setNote] = useState<Note | null>(null);
  const [saving, setSaving] = useState(false);
  const [written, setWritten] = useState(false);
  const isOpen = useStillHere();
  const running = useRef(false);
  const change = (patch: Partial<SetupForm>) => setForm((now) => ({ ...now, ...patch }));
  /** Once the dialog has closed, only a toast can say that nothing came of it. */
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

  // What this computer knows of the server, once it has said so.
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
  // A local server stays one: the test says what is wrong with another address.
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
    // Whoever has closed the dialog is busy with something else.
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
    // Two presses can come before the first is drawn.
    if (running.current) return;
    running.current = true;
    setNote(null);
    setSaving(true);
    if (isLocal) await save();
    else if (target) await connect(form, target.url, probing.probe?.url);
    running.current = false;
    setSaving(false);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: once; a server that wants no key needs nothing else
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
    /** Closing would lose it. What is on its way to the service arrives. */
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
