/*
 * Plays through connecting a person's Claude and Codex accounts without contacting either
 * provider. The status of both lives in `accounts`, and `change` replaces it and returns it as the
 * response. Claude connects as soon as a code or token arrives. Codex goes from `starting` to
 * `awaiting_login` by a timer and becomes `connected` when `/complete` is called after the time of
 * confirmation.
 */
import { z } from 'zod';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import type { Call } from '../http/call';
import { del, get, post, type Route } from '../http/route';
import type { User } from '../world/types';

interface Accounts {
  claude: RuntimeStatus;
  codex: RuntimeStatus;
  /** The time at which the device code counts as confirmed on the person's phone. */
  confirmed: number;
}

/** How many seconds a person needs to type the device code on their phone. */
const TYPING_S = 60;
const PREPARING_S = 1.5;

const OFF = { state: 'not_connected' } as const;
/**
 * The key is the user object itself, so the entry can vanish together with the user and nothing
 * has to clean it up.
 */
const accounts = new WeakMap<User, Accounts>();

/**
 * The first access stores the starting state, with Claude connected and Codex off. Later calls get
 * the same object, so changes to it last.
 */
function accountsOf({ user }: Call): Accounts {
  const known = accounts.get(user) ?? {
    claude: { state: 'connected', account: { email: user.email, subscription: 'Max' } },
    codex: OFF,
    confirmed: 0,
  };
  accounts.set(user, known);
  return known;
}

const connected = (call: Call, subscription: string): RuntimeStatus => ({
  state: 'connected',
  account: { email: call.user.email, subscription },
});

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function change(call: Call, runtime: 'claude' | 'codex', status: RuntimeStatus) {
  // The status is replaced as a whole and never altered, which is why all accounts can share the
  // one `OFF` object.
  accountsOf(call)[runtime] = status;
  return status;
}

const code = () => {
  // `slice(2, 6)` skips the leading `0.` and takes four characters. A short fraction is filled up:
  // 0.5 is `0.i` in base 36 and becomes `IXXX`.
  const part = () => Math.random().toString(36).slice(2, 6).toUpperCase().padEnd(4, 'X');
  return `${part()}-${part()}`;
};

export const runtimeRoutes: Route[] = [
  get('/bolm/claude', (call) => accountsOf(call).claude),
  post('/bolm/claude/connect', (call) =>
    change(call, 'claude', { state: 'awaiting_code', auth_url: 'https://sign-in.example/claude' }),
  ),
  post('/bolm/claude/code', (call) => change(call, 'claude', connected(call, 'Max'))),
  post('/bolm/claude/token', (call) => change(call, 'claude', connected(call, 'Max'))),
  del('/bolm/claude', (call) => void change(call, 'claude', OFF)),

  get('/bolm/codex', (call) => accountsOf(call).codex),
  post('/bolm/codex/connect', (call) => {
    const { pace } = call.service;
    // The response goes out at once with `starting`, and the code follows 1.5 seconds later.
    // `unref` keeps the waiting timer from holding the process open.
    setTimeout(() => {
      // `pace` scales the typing time: at 1 the code counts as confirmed after 60 seconds, at 0.1
      // after 6.
      accountsOf(call).confirmed = Date.now() + TYPING_S * 1000 * pace;
      const login = {
        user_code: code(),
        verification_url: 'https://sign-in.example/codex/device/',
        expires_in: 900,
      };
      change(call, 'codex', { state: 'awaiting_login', login });
    }, PREPARING_S * 1000).unref();
    return change(call, 'codex', { state: 'starting' });
  }),
  post('/bolm/codex/complete', async (call) => {
    const { wait_seconds } = call.body(z.object({ wait_seconds: z.number().min(0).max(30) }));
    const mine = accountsOf(call);
    // Waits until the confirmation, but no longer than the client asked. With 20 seconds left, a
    // wait of 5 ends with `awaiting_login`, and a wait of 30 ends after about 20 with `connected`.
    await sleep(Math.min(wait_seconds * 1000, Math.max(0, mine.confirmed - Date.now())));
    // The state is read again after the wait, because another request may have disconnected the
    // account meanwhile.
    if (mine.codex.state !== 'awaiting_login' || Date.now() < mine.confirmed) return mine.codex;
    return change(call, 'codex', connected(call, 'plus'));
  }),
  post('/bolm/codex/token', (call) => change(call, 'codex', connected(call, 'plus'))),
  del('/bolm/codex', (call) => change(call, 'codex', OFF)),
];
