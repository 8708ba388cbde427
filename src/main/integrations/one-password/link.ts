import type { OnePasswordState } from '@shared/bolm-bridge';
import { seal } from '@shared/sealed-answer';
import { serviceNow } from '@shared/service-clock';
import { app } from 'electron';
import { sendTo } from '../../ipc/windows';
import { getPerson } from '../../session/session';
import { deviceName } from '../device-name';
import { ServiceLink } from '../service-link';
import { within } from '../within';
import { appFound, SUPPORTED } from './app';
import { getClient } from './client';
import { classifyError } from './failures';
import { handle, isOperation, refused, type SecretOutcome } from './handle';
import { parseRequest, type SecretRequest } from './request';
import { serial } from './serial';
import { secretsFile } from './store';

const SHORTEST_MS = 1000;

/** The error code of the last request; null if it succeeded. */
let lastCode: string | null = null;
/** Replaced after each change of the setup or the signed-in person, so that earlier requests return no secret. */
let permission = {};

const link = new ServiceLink('secrets', {
  confirms: true,
  hello: (userId) => (isOfOther(userId) ? null : aboutThisComputer()),
  heard(type, data) {
    const { userId } = link;
    if (type === 'connected') secretsFile().set('ownerUserId', (owner) => owner || userId);
    if (type === 'secrets.request') void answer(data);
  },
  changed: broadcast,
});

const aboutThisComputer = () => ({
  link_id: secretsFile().get('linkId'),
  name: deviceName(),
  platform: process.platform,
  app_version: app.getVersion(),
});

/** Returns whether somebody else has set the link up, even if they have disconnected it since. */
function isOfOther(userId: string): boolean {
  const owner = secretsFile().get('ownerUserId');
  return Boolean(owner && userId) && owner !== userId;
}

/** Returns whether the signed-in person is the one who set the link up. */
export const isOwner = (): boolean => link.userId !== '' && link.userId === secretsFile().get('ownerUserId');

async function answer(data: unknown): Promise<void> {
  const request = parseRequest(data);
  if (!request) return;
  const { op, key, request_id } = request;
  const { userId } = link;
  const asked = permission;
  const isAllowed = () => permission === asked && isOwner() && secretsFile().get('enabled');
  const outcome =
    isAllowed() && secretsFile().get('account')
      ? await serial(() => perform(request, isAllowed))
      : refused('not_connected');
  lastCode = outcome.ok ? null : outcome.code;
  console.info(`[1Password] ${isOperation(op) ? op : '?'}: ${lastCode ?? 'ok'}`);
  try {
    const sealed = seal(key, outcome, request_id);
    if (link.userId === userId) link.send('result', { request_id, sealed });
  } catch {
    // The request's encryption key is invalid, so nobody could read an answer.
  }
  if ('value' in outcome) outcome.value = '';
  broadcast();
}

/** Performs a request within the time that the service waits. 1Password may first ask the person to confirm. */
async function perform(
  { op, params, expires }: SecretRequest,
  isAllowed: () => boolean,
): Promise<SecretOutcome> {
  const inTime = <T>(work: Promise<T>) => within(Math.max(SHORTEST_MS, expires - serviceNow()), work);
  if (serviceNow() > expires) return refused('locked');
  if (!isAllowed()) return refused('not_connected');
  const file = secretsFile();
  try {
    const client = await inTime(getClient(file.get('account')));
    if (!isAllowed()) return refused('not_connected');
    const outcome = await inTime(handle(client, file.get('vaults'), op, params));
    return isAllowed() ? outcome : refused('not_connected');
  } catch (error) {
    return refused(classifyError(error));
  }
}

export function getState(): OnePasswordState {
  const file = secretsFile();
  const enabled = file.get('enabled');
  const ofOther = isOfOther(link.userId || getPerson());
  return {
    supported: SUPPORTED,
    appFound: appFound(),
    enabled,
    account: ofOther ? '' : file.get('account'),
    vaults: ofOther ? [] : file.get('vaults'),
    linkId: file.get('linkId'),
    deviceName: deviceName(),
    online: link.online,
    otherUser: enabled && ofOther,
    lastCode,
  };
}

function broadcast(): void {
  sendTo('main', 'bolm:op-state', getState());
}

/** Connects to the service if the link is set up. Requests that are still running no longer return a secret. */
export function start(): void {
  permission = {};
  if (SUPPORTED && secretsFile().get('enabled')) link.start();
  broadcast();
}

export async function stop(): Promise<void> {
  permission = {};
  await link.stop();
}

/** Notifies the service that this computer goes offline, then disconnects. */
export async function goOffline(): Promise<void> {
  link.send('bye', { link_id: secretsFile().get('linkId') });
  lastCode = null;
  await stop();
}
