/*
 * Gives each agent one SSH key and simulates its registration with GitHub or GitLab, without
 * contacting either of them. The key is created by the first request that needs it and then stays
 * in call.world.sshKeys under the agent's id. Rotating, registering and removing alter that stored
 * key first and then go through changed, so the notification goes out after the new state is in
 * place.
 */
import { createHash, generateKeyPairSync } from 'node:crypto';
import { z } from 'zod';
import type { AgentSshKey, SshKey, SshProvider, SshRegistration } from '@/lib/api/ssh-keys';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, post, type Route } from '../http/route';

/** Organisations have a connected GitHub account, personal contexts have none. */
const accounts = (org: string | null): AgentSshKey['providers'] => ({
  github: { connected: org !== null, account: org?.replace(/^org_/, '') ?? null },
  gitlab: { connected: false, account: null },
});

const REPOS = ['shop', 'lagerliste', 'etiketten', 'website', 'steuerexport'];

/**
 * Puts the length of each part in front of it as four big-endian bytes, which is how SSH encodes
 * strings. The 11 bytes of "ssh-ed25519" and a 32-byte key become 4 + 11 + 4 + 32 = 51 bytes.
 */
function sshText(...parts: Buffer[]): Buffer {
  return Buffer.concat(
    parts.flatMap((part) => {
      const length = Buffer.alloc(4);
      length.writeUInt32BE(part.length);
      return [length, part];
    }),
  );
}

/**
 * Only the public half is kept. The private key is dropped here, so nothing can sign in with the
 * result.
 */
function newKey(call: Call): Pick<SshKey, 'public_key' | 'fingerprint'> {
  const { publicKey } = generateKeyPairSync('ed25519');
  // In a JWK, `x` is the bare Ed25519 public key, which the SSH format needs without any wrapping.
  const raw = Buffer.from(publicKey.export({ format: 'jwk' }).x!, 'base64url');
  const blob = sshText(Buffer.from('ssh-ed25519'), raw);
  // SSH tools show SHA-256 fingerprints without base64 padding, so the trailing "=" has to go.
  const hash = createHash('sha256').update(blob).digest('base64').replace(/=+$/, '');
  return {
    public_key: `ssh-ed25519 ${blob.toString('base64')} ${agentOf(call).slug}@zavi`,
    fingerprint: `SHA256:${hash}`,
  };
}

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);

/**
 * Returns the stored object itself, not a copy, so what the routes assign to it is kept for later
 * requests.
 */
function keyOf(call: Call): SshKey {
  const { id } = agentOf(call);
  const known = call.world.sshKeys.get(id);
  if (known) return known;
  const key = { ...newKey(call), created_at: call.world.now(), rotated_at: null, registrations: [] };
  call.world.sshKeys.set(id, key);
  return key;
}

/** Notifies other windows that the key has changed, and returns it. */
function changed(call: Call): SshKey {
  const agent = agentOf(call);
  call.service.live.toHome(agent, 'agent.ssh_key', { agent_id: agent.id });
  return keyOf(call);
}

const provider = z.enum(['github', 'gitlab']);
/**
 * `repo` and `read_only` are required for a deploy key and rejected for an account key, because
 * both shapes are strict.
 */
const registration = z.discriminatedUnion('kind', [
  z.strictObject({ provider, kind: z.literal('account') }),
  z.strictObject({ provider, kind: z.literal('deploy_key'), repo: z.string(), read_only: z.boolean() }),
]);

const host = (id: SshProvider) => `https://${id}.com`;

export const sshKeyRoutes: Route[] = [
  get('/bolm/agents/:agent/ssh-key', (call) => ({ ssh_key: keyOf(call), providers: accounts(call.org) })),
  post('/bolm/agents/:agent/ssh-key/rotate', (call) => {
    const key = keyOf(call);
    // Changes the key in place, so `created_at` and the registrations survive while the public key
    // and fingerprint are replaced.
    Object.assign(key, newKey(call), { rotated_at: call.world.now() });
    return { ssh_key: changed(call), results: key.registrations.map(() => ({ renewed: true })) };
  }),
  post('/bolm/agents/:agent/ssh-key/registrations', (call) => {
    const input = call.body(registration);
    const key = keyOf(call);
    // GitHub accepts a key only once, whether for an account or as a deploy key of any repository.
    // GitLab registrations aren't limited here.
    if (input.provider === 'github' && key.registrations.some((each) => each.provider === 'github')) {
      throw new ServiceError(422, 'key_in_use', 'Key is already in use');
    }
    const { account } = accounts(call.org)[input.provider]!;
    const url = input.kind === 'account' ? '/settings/keys' : `/${input.repo}/settings/keys`;
    const entry: SshRegistration = {
      ...input,
      id: call.world.id('registration'),
      account: input.kind === 'account' ? account : null,
      url: host(input.provider) + url,
    };
    key.registrations = [...key.registrations, entry];
    return { ssh_key: changed(call) };
  }),
  del('/bolm/agents/:agent/ssh-key/registrations/:registration', (call) => {
    const key = keyOf(call);
    const rest = key.registrations.filter(({ id }) => id !== call.param('registration'));
    // An unchanged length means that no registration had this id. Throwing here also avoids a
    // needless notification.
    if (rest.length === key.registrations.length) throw notFound('Registration not found');
    key.registrations = rest;
    return { ssh_key: changed(call) };
  }),
  get('/bolm/ssh/repos', (call) => {
    const { q = '' } = call.query(z.object({ provider, q: z.string().optional() }));
    const { account } = accounts(call.org).github!;
    return {
      repos: REPOS.map((name, index) => ({
        id: index + 1,
        full_name: `${account}/${name}`,
        private: name !== 'website',
        can_manage_keys: name !== 'steuerexport',
      })).filter(({ full_name }) => full_name.includes(q.toLowerCase())),
    };
  }),
];
