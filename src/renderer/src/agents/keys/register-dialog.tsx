/*
 * Lets a person register an agent's key with a provider, either for one repository or for their
 * whole account. The choices are local state: the target decides whether repositories are loaded
 * and which body is sent. `useSshRepos` turns the search into the list that `RepoChoice` shows,
 * and `register` sends the request through `useKeyChange`. On success the new key goes to
 * `onDone`, and the caller has to close the dialog; on failure it stays open with the error and
 * all choices.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Dialog } from 'bolm-ui/dialog';
import { Icon } from 'bolm-ui/icon';
import { SearchField } from 'bolm-ui/search-field';
import { Spinner } from 'bolm-ui/spinner';
import { type ReactNode, useState } from 'react';
import type { SshKey, SshProvider, SshRegistration, SshRegistrationBody } from '@/lib/api/ssh-keys';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ErrorBanner } from '@/ui/error-banner';
import { SegmentedControl } from '@/ui/segmented-control';
import { useKeyChange } from './use-key-change';
import { useSshRepos } from './use-ssh-repos';
import { SSH_PROVIDER_NAMES } from './words';

const Part = ({ label, hint, children }: { label: string; hint?: string; children: ReactNode }) => (
  <div className="bw-field">
    <span className="bw-label">{label}</span>
    {children}
    {hint && <p className="bw-hint">{hint}</p>}
  </div>
);

/**
 * Tells whether a registration is the one that was asked for. An account has no repository or
 * access to compare, so provider and kind are enough. For a repository, a missing `read_only`
 * counts as `false`: it matches a request for read and write access, but not one for read-only
 * access.
 */
function isSame(known: SshRegistration, asked: SshRegistrationBody): boolean {
  if (known.provider !== asked.provider || known.kind !== asked.kind) return false;
  return (
    asked.kind === 'account' || (known.repo === asked.repo && Boolean(known.read_only) === asked.read_only)
  );
}

/**
 * `found` is empty while the repositories are loading; after that it has a list and perhaps an
 * error.
 */
interface RepoChoiceProps {
  found: ReturnType<typeof useSshRepos>;
  chosen: string;
  onChoose: (repo: string) => void;
}

/**
 * Shows one of four states: loading, an error, no match, or the list. Choosing reports the full
 * name and not the id, because the request identifies the repository by its name.
 */
function RepoChoice({ found, chosen, onChoose }: RepoChoiceProps) {
  if (!found) {
    return (
      <p className="bw-hint key-loading" role="status">
        <Spinner size={14} label="" /> {translate('ssh.repoLoading')}
      </p>
    );
  }
  const { repos, error } = found;
  // An error wins over the list, even if there are repositories, and is shown in place of the text
  // for no matches.
  if (error || repos.length === 0) {
    return (
      <p className="bw-hint" data-tone={error ? 'error' : undefined} role="status">
        {error || translate('ssh.repoNone')}
      </p>
    );
  }
  return (
    <div className="key-repos bw-scroll" role="radiogroup" aria-label={translate('ssh.repo')}>
      {repos.map(({ id, full_name, private: closed, can_manage_keys }) => (
        <ChoiceRow
          key={id}
          compact
          title={
            <span className="key-repo">
              {full_name}
              {closed && <Icon name="lock" size={12} />}
              {!can_manage_keys && <StatusChip>{translate('ssh.repoNoAdmin')}</StatusChip>}
            </span>
          }
          on={full_name === chosen}
          onClick={() => onChoose(full_name)}
        />
      ))}
    </div>
  );
}

/**
 * `onClose` is for giving up without a result, `onDone` for a finished registration. The dialog
 * calls only one of them at its end, so `onDone` has to close it too.
 */
interface SshKeyRegisterDialogProps {
  agentId: string;
  agentName: string;
  provider: SshProvider;
  /** The person's account at the provider. */
  account: string | null;
  onClose: () => void;
  onDone: (key: SshKey) => void;
}

/** The dialog that registers an agent's key for a repository or for the person's whole account. */
export function SshKeyRegisterDialog(props: SshKeyRegisterDialogProps) {
  const { agentId, agentName, provider, account, onClose, onDone } = props;
  const name = SSH_PROVIDER_NAMES[provider];
  // Starts with the narrower target, a single repository, and likewise with read-only access
  // below. Anything wider takes a deliberate choice.
  const [kind, setKind] = useState<'deploy_key' | 'account'>('deploy_key');
  const [access, setAccess] = useState<'ro' | 'rw'>('ro');
  const [search, setSearch] = useState('');
  // Changed only by choosing a row. A new search or another target keeps it, so the chosen
  // repository can be registered even when the current list doesn't contain it.
  const [repo, setRepo] = useState('');
  // While this is set, the dialog ignores attempts to close it and `Cancel` is disabled, so the
  // answer still finds the dialog open.
  const [busy, setBusy] = useState(false);
  // `null` means no failure. The type is `unknown` because anything can be thrown, and the banner
  // receives the value as it is.
  const [failure, setFailure] = useState<unknown>(null);
  const toRepo = kind === 'deploy_key';
  // A hook can't be called conditionally, so the last argument tells it whether repositories are
  // needed at all. For an account they aren't.
  const found = useSshRepos(provider, search, toRepo);
  const change = useKeyChange(agentId);

  // Doesn't check `repo` itself. It relies on the button, which is disabled while a repository is
  // the target and none is chosen.
  const register = async () => {
    setBusy(true);
    setFailure(null);
    try {
      // The account body leaves out `repo` and `read_only`, even if they were chosen before the
      // target was switched. With `ro` selected, a repository is sent with `read_only: true`.
      const body: SshRegistrationBody = toRepo
        ? { provider, kind, repo, read_only: access === 'ro' }
        : { provider, kind: 'account' };
      // Tells from a key whether the registration exists. It compares the contents, because the id
      // of a new registration isn't known here.
      const isThere = ({ registrations }: SshKey) => registrations.some((each) => isSame(each, body));
      onDone(await change(isThere, () => getApi()!.registerSshKey(agentId, body)));
    } catch (error) {
      setFailure(error);
      // Only a failure makes the form usable again. After a success `onDone` takes over, and the
      // button must not invite a second registration.
      setBusy(false);
    }
  };

  return (
    <Dialog
      title={translate('ssh.dialogTitle', { provider: name })}
      description={translate('ssh.dialogLead', { name: agentName })}
      size="sm"
      onClose={() => busy || onClose()}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" loading={busy} disabled={toRepo && !repo} onClick={() => void register()}>
            {translate('ssh.register')}
          </Button>
        </>
      }
    >
      <div className="key-form">
        <Part
          label={translate('ssh.target')}
          hint={
            toRepo
              ? translate('ssh.targetDeployHint')
              : translate('ssh.targetAccountHint', { account: account ? `@${account}` : name })
          }
        >
          <SegmentedControl
            fill
            label={translate('ssh.target')}
            value={kind}
            options={[
              { value: 'deploy_key', label: translate('ssh.targetDeploy') },
              { value: 'account', label: translate('ssh.targetAccount') },
            ]}
            onChange={(next) => {
              // The error belonged to the attempt with the previous target and would be misleading
              // next to the new one.
              setKind(next);
              setFailure(null);
            }}
          />
        </Part>
        {toRepo && (
          <>
            <Part label={translate('ssh.repo')}>
              <SearchField
                data-autofocus
                placeholder={translate('ssh.repoSearch')}
                value={search}
                onChange={setSearch}
              />
              <RepoChoice
                found={found}
                chosen={repo}
                onChoose={(next) => {
                  // Stores the choice and clears the error of the last attempt, which may have
                  // concerned another repository.
                  setRepo(next);
                  setFailure(null);
                }}
              />
            </Part>
            <Part label={translate('ssh.access')}>
              <SegmentedControl
                fill
                label={translate('ssh.access')}
                value={access}
                options={[
                  { value: 'ro', label: translate('ssh.readOnly') },
                  { value: 'rw', label: translate('ssh.readWrite') },
                ]}
                onChange={setAccess}
              />
            </Part>
          </>
        )}
        {provider === 'github' && (
          <p className="bw-hint key-once">
            <Icon name="info" size={14} /> {translate('ssh.githubOnce')}
          </p>
        )}
        {failure !== null && (
          <ErrorBanner lead={<b>{translate('ssh.registerFailed')}:</b>}>{failure}</ErrorBanner>
        )}
      </div>
    </Dialog>
  );
}
