/*
 * Builds the calls that show, renew and register an agent's SSH key, and that list the
 * repositories for it. The readers are composed from small to large: a registration is part of a
 * key, and a key is part of the agent's answer or of a rotation. The calls that change something
 * use the long timeout.
 */
import { flag, id, list, oneOf, orNull, record, text, time } from '@/lib/readers/reader';
import { path } from './path';
import { listOf, within } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

export type SshProvider = 'github' | 'gitlab';

/** An account or repository to which an agent's key gives access. */
export interface SshRegistration {
  id: string;
  provider: SshProvider;
  kind: 'account' | 'deploy_key';
  repo?: string | null;
  account?: string | null;
  read_only?: boolean;
  url?: string | null;
}

export interface SshKey {
  public_key: string;
  fingerprint: string;
  created_at: string;
  rotated_at?: string | null;
  registrations: SshRegistration[];
}

/** The person's account with a provider of Git repositories. */
interface SshAccount {
  connected: boolean;
  account?: string | null;
}

export interface AgentSshKey {
  ssh_key: SshKey | null;
  providers: Partial<Record<SshProvider, SshAccount>>;
}

/**
 * Only a deploy key names a repository and its access. The union makes the compiler demand both
 * fields there and refuse them for an account.
 */
export type SshRegistrationBody =
  | { provider: SshProvider; kind: 'account' }
  | { provider: SshProvider; kind: 'deploy_key'; repo: string; read_only: boolean };

export interface SshRepo {
  id: string;
  full_name: string;
  private: boolean;
  can_manage_keys: boolean;
}

/**
 * The first object holds the required fields and the second the optional ones, in step with the
 * interface. A new field has to be added in both places.
 */
const readRegistration = record<SshRegistration>(
  { id, provider: oneOf<SshProvider>('github', 'gitlab'), kind: oneOf('deploy_key', 'account') },
  { repo: orNull(text), account: orNull(text), read_only: flag, url: orNull(text) },
);

const readKey = record<SshKey>(
  { public_key: text, fingerprint: text, created_at: time, registrations: list(readRegistration) },
  { rotated_at: orNull(time) },
);

const readAccount = record<SshAccount>({ connected: flag }, { account: orNull(text) });
const readAccounts = record<AgentSshKey['providers']>({}, { github: readAccount, gitlab: readAccount });

/**
 * An agent without a key has null here. If the providers can't be read, an empty object takes
 * their place, so callers can look up a provider without checking the map first.
 */
const readAgentKey = record<AgentSshKey>(
  { ssh_key: orNull(readKey), providers: (value) => readAccounts(value) ?? {} },
  {},
);

/**
 * Registering and unregistering both return the whole key, so one reader serves both, and the
 * caller gets the updated list of registrations.
 */
const keyIn = within('ssh_key', readKey);

const readRotation = record<{ ssh_key: SshKey; results: { renewed: boolean }[] }>(
  { ssh_key: readKey, results: list(record<{ renewed: boolean }>({ renewed: flag }, {})) },
  {},
);

const readRepo = record<SshRepo>({ id, full_name: text, private: flag, can_manage_keys: flag }, {});

export const sshKeyEndpoints = (api: Transport) => ({
  getSshKey: (agent: string) => api.read(readAgentKey, 'GET', path`/bolm/agents/${agent}/ssh-key`),
  /** Creates a new key. The result says for each registration whether it now uses the new key. */
  rotateSshKey: (agent: string) =>
    api.read(readRotation, 'POST', path`/bolm/agents/${agent}/ssh-key/rotate`, undefined, LONG_TIMEOUT),
  registerSshKey: (agent: string, registration: SshRegistrationBody) =>
    api.read(keyIn, 'POST', path`/bolm/agents/${agent}/ssh-key/registrations`, registration, LONG_TIMEOUT),
  /** With `force`, the service drops the registration even if the provider refuses to remove the key. */
  unregisterSshKey: (agent: string, registration: string, force = false) => {
    const target = path`/bolm/agents/${agent}/ssh-key/registrations/${registration}`;
    // The query is added only when `force` is set, so a normal removal never mentions it.
    return api.read(keyIn, 'DELETE', force ? `${target}?force=true` : target, undefined, LONG_TIMEOUT);
  },
  listSshRepos: async (provider: SshProvider, search = '') => {
    // A search of only spaces counts as none, and `q` is then left out. For " a&b ", the address
    // ends in `&q=a%26b`; without the encoding, the `&` would begin another parameter.
    const wanted = search.trim();
    const found = wanted ? `&q=${encodeURIComponent(wanted)}` : '';
    return listOf(await api.req('GET', `/bolm/ssh/repos?provider=${provider}${found}`), 'repos', readRepo);
  },
});
