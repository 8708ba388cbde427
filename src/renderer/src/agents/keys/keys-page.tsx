/*
 * Shows an agent's SSH key, the places where it is registered, and the dialogs that change either.
 * `useAgentSshKey` supplies the data, and `KeyView` holds which dialog is open. Each dialog sends
 * its request through `useKeyChange` and hands the resulting key to `onChanged`, which puts it
 * into the loaded data, so the page updates without another load.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { useState } from 'react';
import type { AgentSshKey, SshKey, SshProvider, SshRegistration } from '@/lib/api/ssh-keys';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { PaneAddRow, PaneGroup, PaneQuiet, PaneSection } from '@/ui/pane-rows';
import { SectionError } from '@/ui/section-states';
import { useToast } from '@/ui/toast-provider';
import { translateRich } from '@/ui/translate-rich';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { KeyCard } from './key-card';
import { SshKeyRegisterDialog } from './register-dialog';
import { RegistrationRow } from './registration-row';
import { useAgentSshKey } from './use-agent-ssh-key';
import { useKeyChange } from './use-key-change';
import { rotateText, SSH_PROVIDER_NAMES, SSH_PROVIDERS, sshRegistrationLabel } from './words';
import './keys.css';
import './texts';

/**
 * `onChanged` gets the complete key with all its registrations, since it replaces the old one in
 * the page's data.
 */
interface QuestionProps {
  agentId: string;
  onClose: () => void;
  onChanged: (key: SshKey) => void;
}

/**
 * Asks before the key is replaced. After a partial success the key is new all the same, so the
 * dialog closes and a message tells how many registrations were not renewed.
 */
function RotateQuestion({ agentId, sshKey, onClose, onChanged }: QuestionProps & { sshKey: SshKey }) {
  const toast = useToast();
  const change = useKeyChange(agentId);
  // The state keeps the fingerprint from when the dialog opened. The prop can change while the
  // request runs, and comparing with the new value would make a finished rotation look as if it
  // hadn't happened.
  const [old] = useState(sshKey.fingerprint);
  const rotate = async () => {
    try {
      // `change` returns only the key, so the number of failed registrations leaves `renew`
      // through this variable. Three results of which one has `renewed: false` give 1. If `renew`
      // doesn't finish, it stays 0.
      let n = 0;
      const renew = async () => {
        const { ssh_key, results } = await getApi()!.rotateSshKey(agentId);
        n = results.filter(({ renewed }) => !renewed).length;
        return ssh_key;
      };
      // The first argument tells from a key whether the rotation has taken place: its fingerprint
      // is then no longer the old one.
      onChanged(await change(({ fingerprint }) => fingerprint !== old, renew));
      onClose();
      if (n > 0) toast.show(translate('ssh.rotatedPartial', { n }), undefined, 'err');
      else toast.show(translate('ssh.rotated'));
    } catch (failure) {
      // `onClose` isn't reached in this case, and `onChanged` isn't either, so the page keeps the
      // key it had.
      toast.showFailure('ssh.rotateFailed', failure);
    }
  };
  return (
    <ConfirmDialog
      mark="key"
      title={translate('ac.keys.rotateTitle')}
      confirm={translate('ssh.rotateConfirm')}
      onClose={onClose}
      onConfirm={rotate}
    >
      {rotateText(sshKey)}
    </ConfirmDialog>
  );
}

/**
 * Asks before a registration is removed. The first attempt is a normal removal; only after it has
 * failed does the dialog offer a second button, which repeats the request with `force`.
 */
function RemoveQuestion(props: QuestionProps & { registration: SshRegistration }) {
  const { agentId, registration, onClose, onChanged } = props;
  const toast = useToast();
  const [busy, setBusy] = useState(false);
  // Doubles as a switch: while it is empty, `alt` is empty too and the second button has no label.
  const [refusal, setRefusal] = useState('');
  const change = useKeyChange(agentId);
  const provider = SSH_PROVIDER_NAMES[registration.provider];
  const remove = async (force: boolean) => {
    setBusy(true);
    try {
      const { id } = registration;
      // Tells from a key whether the removal has taken place. `every` is true for an empty list,
      // so removing the last registration counts as well.
      const isGone = ({ registrations }: SshKey) => registrations.every((each) => each.id !== id);
      onChanged(await change(isGone, () => getApi()!.unregisterSshKey(agentId, id, force)));
      onClose();
      toast.show(translate('ac.keys.removed'));
    } catch (failure) {
      setRefusal(translate('ssh.regRemoveFailed', { provider, error: errorText(failure) }));
      // Released only after a failure, to allow another attempt. After a success the dialog is
      // closed, so the buttons needn't come back.
      setBusy(false);
    }
  };
  return (
    <ConfirmDialog
      mark="key"
      title={translate('ssh.regRemoveTitle')}
      confirm={translate('ssh.regRemove')}
      busy={busy}
      error={refusal}
      // If the provider has failed to delete the key, offer to remove only the entry in this list.
      alt={refusal && translate('ssh.regRemoveForce')}
      onAlt={() => void remove(true)}
      onClose={onClose}
      onConfirm={() => void remove(false)}
    >
      {translate('ssh.regRemoveText', { provider, what: sshRegistrationLabel(registration) })}
    </ConfirmDialog>
  );
}

/**
 * One value for all dialogs, so two can't be open at once. The objects carry what their dialog is
 * about and are told apart by their key. Check for an object before using `in`, which throws on a
 * string such as `rotate`.
 */
type Question = 'rotate' | { remove: SshRegistration } | { register: SshProvider };

interface KeyViewProps {
  agent: Agent;
  sshKey: SshKey;
  providers: AgentSshKey['providers'];
  onChanged: (key: SshKey) => void;
}

/**
 * Exists only while there is a key. An open dialog is part of its state, so it survives updates of
 * the key as long as this component stays mounted.
 */
function KeyView({ agent, sshKey, providers, onChanged }: KeyViewProps) {
  const { detail } = useCol();
  const toast = useToast();
  const [question, setQuestion] = useState<Question | null>(null);
  const close = () => setQuestion(null);
  // Goes through `SSH_PROVIDERS`, so the buttons keep that order whatever the answer's order is. A
  // provider without an entry counts as not connected.
  const connected = SSH_PROVIDERS.filter((id) => providers[id]?.connected);
  // The record in the column is used only if the agent from the list has no value. A `false` in
  // the list is a value and wins over the record.
  const workshop = agent.environment_access ?? detail?.environment_access;
  // What the dialogs for replacing and removing share. The register dialog gets its props one by
  // one, because it also shows a message when it is done.
  const asking = { agentId: agent.id, onClose: close, onChanged };
  return (
    <>
      <PaneSection title={translate('ssh.title')}>
        <KeyCard sshKey={sshKey} onRotate={() => setQuestion('rotate')} />
        {!workshop && agent.runtime && agent.runtime !== 'zavi' && (
          <PaneQuiet>{translate('ssh.noWorkshop')}</PaneQuiet>
        )}
      </PaneSection>
      <PaneSection title={translate('ssh.regs')}>
        {sshKey.registrations.length === 0 && <PaneQuiet>{translate('ac.keys.noRegs')}</PaneQuiet>}
        <PaneGroup>
          {sshKey.registrations.map((registration) => (
            <RegistrationRow
              key={registration.id}
              registration={registration}
              onRemove={() => setQuestion({ remove: registration })}
            />
          ))}
          {connected.map((id) => (
            <PaneAddRow key={id} onClick={() => setQuestion({ register: id })}>
              {translate('ssh.registerAt', { provider: SSH_PROVIDER_NAMES[id] })}
            </PaneAddRow>
          ))}
        </PaneGroup>
        {connected.length === 0 && (
          <PaneQuiet>
            {translate('ssh.notConnected')} {translateRich('ssh.howGithub')} {translate('ssh.howConnect')}
          </PaneQuiet>
        )}
        <PaneQuiet>{translate('ac.keys.note', { name: agent.name })}</PaneQuiet>
      </PaneSection>
      {question === 'rotate' && <RotateQuestion {...asking} sshKey={sshKey} />}
      {question && typeof question === 'object' && 'remove' in question && (
        <RemoveQuestion {...asking} registration={question.remove} />
      )}
      {question && typeof question === 'object' && 'register' in question && (
        <SshKeyRegisterDialog
          agentId={agent.id}
          agentName={agent.name}
          provider={question.register}
          account={providers[question.register]?.account ?? null}
          onClose={close}
          onDone={(key) => {
            // Passes on the key first, so the new registration is already in the list when the
            // dialog closes. `question` still has its value in the message below, because `close`
            // only affects the next render.
            onChanged(key);
            close();
            toast.show(translate('ssh.registered', { provider: SSH_PROVIDER_NAMES[question.register] }));
          }}
        />
      )}
    </>
  );
}

/** Shows the key with which an agent accesses repositories, and where it is registered. */
export function AgentKeysPage({ agent }: { agent: Agent }) {
  // The cases below are checked in this order on purpose. A known key comes first, so a reload
  // that is running or has failed doesn't replace the view and its open dialog. `missing` comes
  // before the error, because trying again wouldn't help there.
  const { info, loading, error, missing, reload, setInfo } = useAgentSshKey(agent.id);
  return (
    <AgentPaneScroll>
      {info?.ssh_key ? (
        <KeyView
          agent={agent}
          sshKey={info.ssh_key}
          providers={info.providers}
          onChanged={(ssh_key) => setInfo({ ...info, ssh_key })}
        />
      ) : missing ? (
        <PaneQuiet>{translate('ssh.missing')}</PaneQuiet>
      ) : loading ? (
        <Skeleton h={120} r={12} />
      ) : (
        <SectionError error={error} title={translate('ssh.loadFailed')} onRetry={() => void reload()} />
      )}
    </AgentPaneScroll>
  );
}
