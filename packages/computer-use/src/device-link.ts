import { ReconnectingSocket, TOKEN_REFUSED } from '@shared/application/reconnecting-socket';
import type { DeviceState } from '@shared/bolm-bridge';
import { app } from 'electron';
import {
  callOffApprovals,
  configureApproval,
  handleApprovalEvent,
  handleApprovalMessage,
  handleMessageUpdate,
} from './approval/remote';
import { answerRequest } from './device/answer-request';
import { defaultName, deviceFile } from './device/device-file';
import { takeFileOffer } from './device/file-offers';
import { holdAnswer, takeHeldAnswers } from './device/held-answers';
import { deviceInfo } from './device/identity';
import {
  currentOwner,
  nameFirstOwner,
  runForCurrentOwner,
  setForCurrentOwner,
  valueOfCurrentOwner,
} from './device/owner';
import { changeWorkWhenLocked, followPower } from './device/power';
import { isExpired, requestOf, SeenRequests } from './device/requests';
import { callService, type Method } from './device/service-calls';
import { overlayReset } from './overlay';
import { OS_SUPPORTED, PLATFORM } from './platform';
import { Refusal } from './refusal';
import { dependencies } from './setup';
import { lang, t } from './texts';

const HEARTBEAT_MS = 15_000;
const POLL_MS = 15_000;
const POLL_FALLBACK_MS = 3000;
const GOODBYE_MS = 2000;
const LONGEST_PAUSE_MS = 30_000;

const SWITCHED_OFF = new Refusal(
  'Das Gerät wurde gerade ausgeschaltet oder gesperrt.',
  'This device was switched off or locked.',
);

const host = () => dependencies().host;

/** One connection of this device, from its start to its stop. Responses that arrive later are ignored. */
interface Run {
  line: ReconnectingSocket;
  registered: boolean;
  heartbeat: NodeJS.Timeout;
  poll?: NodeJS.Timeout;
}

let run: Run | null = null;
/** The request that unregisters this device. The next start waits for it, or it could undo the new registration. */
let goodbye: Promise<unknown> = Promise.resolve();
/** Offline because the system sleeps or the screen is locked. */
let away = false;
let tokenRefused = false;
let emailUnverified = false;
let lastError: string | null = null;
let lastRequestAt: string | null = null;
/** The key of the signed-in person, from `currentOwner`. While it is empty, agents can't use this computer. */
let person = '';
const seen = new SeenRequests();
/** Count sign-outs and switch-offs: a request from before one of them must not run, even if the device is on again. */
let signOuts = 0;
let switchOffs = 0;

export function initDevice(): void {
  nameFirstOwner();
  person = currentOwner();
  configureApproval({
    api,
    token: () => host().getToken(),
    deviceId: () => deviceFile().get('deviceId'),
    deviceName: () => deviceFile().get('name'),
    lang,
  });
  if (!OS_SUPPORTED) return;
  followPower(presence);
  // Unregister at quit, so that the service doesn't wait for this computer.
  let leaving: Promise<unknown> | undefined;
  // Stop immediately: quitting may take a moment, and the person can no longer see the Stop button.
  app.on('before-quit', ({ defaultPrevented }) => {
    if (run && !defaultPrevented) leaving = Promise.all([stop('quit'), callOffApprovals()]);
  });
  host().runAtQuit(() => leaving);
  start();
}

export function getDeviceState(): DeviceState {
  const status = statusNow();
  const transport = run?.line.open ? 'ws' : 'http';
  return {
    supported: OS_SUPPORTED,
    enabled: isSwitchedOn(),
    status,
    transport: status === 'online' ? transport : null,
    deviceId: deviceFile().get('deviceId'),
    name: deviceFile().get('name'),
    lastError,
    lastRequestAt,
  };
}

function statusNow(): DeviceState['status'] {
  if (!OS_SUPPORTED) return 'unsupported';
  if (person && !isSwitchedOn()) return 'off';
  if (!host().getToken() || tokenRefused) return 'signed-out';
  if (emailUnverified || away) return 'offline';
  return run?.line.open || run?.registered ? 'online' : 'connecting';
}

const push = () => host().sendTo('main', 'bolm:device-state', getDeviceState());

// Events and settings that connect or disconnect this device

/** Whether the current person lets their agents use this computer. */
const isSwitchedOn = (): boolean =>
  valueOfCurrentOwner(deviceFile().get('enabledFor'), deviceFile().get('enabled')) ?? false;

/**
 * Called once the service has sent the person's id, or a locked settings file could be read after all. If this is the
 * person whose agents already work here, they continue.
 */
export function onPersonKnown(): void {
  nameFirstOwner();
  if (person !== currentOwner()) onAuthChanged();
  else start();
}

/** Called after a sign-in or sign-out, for a new token, and when another person turns out to be signed in. */
export function onAuthChanged(): void {
  nameFirstOwner();
  if (person !== currentOwner()) signOuts++;
  person = currentOwner();
  tokenRefused = false;
  emailUnverified = false;
  overlayReset();
  void stop('auth');
  start();
}

export function setDeviceEnabled(on: boolean): DeviceState {
  deviceFile().set('enabledFor', setForCurrentOwner(on));
  if (on) start();
  else {
    switchOffs++;
    void stop('disabled');
    overlayReset();
  }
  return getDeviceState();
}

export function setDeviceName(name: string): DeviceState {
  deviceFile().set('name', name.trim().slice(0, 60) || defaultName());
  if (run && !run.line.send('device.hello', deviceInfo())) void register(run);
  push();
  return getDeviceState();
}

export function setWorkWhenLocked(on: boolean): boolean {
  const stored = changeWorkWhenLocked(on, presence);
  push();
  return stored;
}

/** Reconnects after the person has confirmed their e-mail address. */
export function resumeDevice(): void {
  if (!emailUnverified) return;
  emailUnverified = false;
  lastError = null;
  start();
}

/** Reports changed permissions to the service immediately. */
export function refreshDevice(): void {
  void heartbeat();
  push();
}

const presence = {
  leave() {
    away = true;
    void stop('lock');
  },
  comeBack() {
    away = false;
    start();
  },
  refresh: refreshDevice,
};

// Connecting, disconnecting and reporting to the service

function start(): void {
  const wanted = OS_SUPPORTED && isSwitchedOn() && host().getToken() && !away && !emailUnverified;
  if (!run && wanted) {
    tokenRefused = false;
    lastError = null;
    const mine: Run = {
      line: new ReconnectingSocket({ address, opened, closed, heard, failed, impossible }, LONGEST_PAUSE_MS),
      registered: false,
      heartbeat: setInterval(heartbeat, HEARTBEAT_MS),
    };
    run = mine;
    void goodbye.then(() => {
      if (run !== mine) return;
      void register(mine);
      mine.line.connect();
    });
    schedulePoll();
  }
  push();
}

/** Disconnects this device. Resolves once the service has been notified or took too long. */
async function stop(reason: 'auth' | 'lock' | 'quit' | 'disabled'): Promise<void> {
  const ended = run;
  run = null;
  if (ended) {
    clearInterval(ended.heartbeat);
    clearTimeout(ended.poll);
  }
  push();
  if (!ended) return;
  const id = deviceFile().get('deviceId');
  ended.line.send('device.bye', { device_id: id });
  if (reason !== 'auth') {
    const unregistered = api('/agents/unregister', 'POST', { agent_id: id }).catch(() => null);
    goodbye = Promise.race([unregistered, new Promise((done) => setTimeout(done, GOODBYE_MS).unref())]);
  }
  await Promise.all([goodbye, ended.line.close()]);
}

const register = (mine: Run) => report(mine, '/agents/register');

async function heartbeat(): Promise<void> {
  if (run && !run.line.send('device.heartbeat', deviceInfo())) await report(run, '/agents/heartbeat');
}

async function report(mine: Run, path: string): Promise<void> {
  const answer = await api(path, 'POST', deviceInfo()).catch(() => null);
  if (run !== mine) return;
  mine.registered = answer !== null;
  push();
}

/** Returns the parsed response, or null on failure. Throws only if a successful response isn't JSON. */
async function api(path: string, method: Method, body?: object, token = host().getToken()): Promise<unknown> {
  if (!token) return null;
  const answer = await callService(host().apiUrl, path, token, method, body);
  if (answer.ok) return answer.body ?? {};
  // A failure of the old token says nothing about a new one.
  if (host().getToken() !== token) return null;
  if ('error' in answer) lastError = answer.error;
  else if (answer.refused === 'token') {
    tokenRefused = true;
    push();
  } else {
    emailUnverified = true;
    lastError = answer.message ?? t('os.emailUnverified');
    void stop('auth');
  }
  return null;
}

// The live socket

function address(): string | null {
  const token = host().getToken();
  return token && !tokenRefused ? `${host().wsUrl}/ws/bolm?token=${encodeURIComponent(token)}` : null;
}

function opened(): void {
  run?.line.send('device.hello', deviceInfo());
  push();
  schedulePoll();
}

function closed(code: number): void {
  if (code === TOKEN_REFUSED) tokenRefused = true;
  else {
    void heartbeat();
    schedulePoll();
  }
  push();
}

function failed(): void {
  lastError = t('os.connectionLost');
}

function impossible(): void {
  lastError = t('os.pollingOnly');
}

function heard({ type, data }: { type?: unknown; data?: unknown }): void {
  if (type === 'device.tool_request') handleRequest(data);
  if (type === 'device.file_offer') handleFileOffer(data);
  if (type === 'device.os_approval') handleApprovalEvent(data);
  if (type === 'message.created') handleApprovalMessage(data);
  if (type === 'message.updated') handleMessageUpdate(data);
  if (type === 'connected') for (const answer of takeHeldAnswers(person)) void sendAnswer(answer, person);
  if (type === 'device.registered') {
    lastError = null;
    push();
  }
}

function schedulePoll(): void {
  if (!run) return;
  clearTimeout(run.poll);
  run.poll = setTimeout(poll, run.line.open ? POLL_MS : POLL_FALLBACK_MS);
}

async function poll(): Promise<void> {
  const mine = run;
  const before = signOuts;
  const id = encodeURIComponent(deviceFile().get('deviceId'));
  const answer = await api(`/agents/pending-tools?agent_id=${id}`, 'GET').catch(() => null);
  const pending = (answer as { pending?: unknown } | null)?.pending;
  // Ignore requests for a person who has signed out in the meantime.
  if (Array.isArray(pending) && signOuts === before)
    for (const item of pending) if (item?.source === 'bolm') handleRequest(item);
  if (run === mine) schedulePoll();
}

// Requests from the service

function handleRequest(data: unknown): void {
  const request = requestOf(data);
  if (!request || !seen.isNew(request.tool_use_id)) return;
  run?.line.send('device.tool_ack', { tool_use_id: request.tool_use_id });
  if (isExpired(request)) return;
  lastRequestAt = new Date().toISOString();
  push();

  const then = { signOuts, switchOffs, person };
  const isOn = () =>
    run !== null && !tokenRefused && then.signOuts === signOuts && then.switchOffs === switchOffs;
  runForCurrentOwner(() => answerRequest(request, () => (isOn() ? null : SWITCHED_OFF)))
    .then((answer) =>
      // The result is for this person only: if they have signed out, it waits until they are back.
      then.person === person ? sendAnswer(answer, person) : holdAnswer(then.person, answer),
    )
    .catch(logFailure);
}

type Answer = Awaited<ReturnType<typeof answerRequest>>;

async function sendAnswer(answer: Answer, owner: string): Promise<void> {
  const body = { agent_id: deviceFile().get('deviceId'), ...answer };
  const delivered = await api('/agents/tool-result', 'POST', body).catch(logFailure);
  if (!delivered && tokenRefused) holdAnswer(owner, answer);
}

const logFailure = (error: unknown) => console.error('[Device] Auftrag fehlgeschlagen:', error);

async function handleFileOffer(data: unknown): Promise<void> {
  const before = signOuts;
  try {
    const messageId = await takeFileOffer(data, run !== null);
    if (!messageId || signOuts !== before) return;
    await api(`/bolm/device-files/${encodeURIComponent(messageId)}/saved`, 'POST', {
      device: dependencies().savedDeviceKind(PLATFORM),
      device_name: deviceFile().get('name'),
      device_id: deviceFile().get('deviceId'),
      via: 'auto',
    });
  } catch (error) {
    console.error('[Device] Datei-Angebot fehlgeschlagen:', error);
  }
}
