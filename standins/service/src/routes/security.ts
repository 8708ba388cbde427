/*
 * Manages how a signed-in person secures their account: the second factor and the passkeys. The
 * routes for the second factor check the body and leave the rest to `secondFactor`. A passkey is
 * added in two steps, first a ticket for a code challenge, then a code with its verifier, and is
 * kept in the user's own `passkeys` list.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';

/**
 * Both fields are optional, so a client can send either one. Whether that is enough is left to
 * `secondFactor`.
 */
const proof = z.object({ code: z.string(), password: z.string() }).partial();
const name = z.string().trim().min(1).max(60);

const passkeyOf = (call: Call) => {
  const found = call.user.passkeys.find(({ id }) => id === call.param('passkey'));
  if (!found) throw notFound('Passkey not found');
  return found;
};

export const securityRoutes: Route[] = [
  get('/auth/2fa/status', ({ service, user }) => service.secondFactor.status(user)),
  post('/auth/2fa/totp/setup', ({ service, user }) => service.secondFactor.setup(user)),
  post('/auth/2fa/totp/enable', (call) => {
    const { code, signOutOthers } = call.body(z.object({ code: z.string(), signOutOthers: z.boolean() }));
    return call.service.secondFactor.enable(call.user, code, signOutOthers);
  }),
  post('/auth/2fa/disable', (call) => call.service.secondFactor.disable(call.user, call.body(proof))),
  post('/auth/2fa/recovery-codes', (call) =>
    call.service.secondFactor.regenerate(call.user, call.body(proof)),
  ),
  post('/auth/passkeys/register/ticket', (call) => {
    const { codeChallenge } = call.body(z.object({ codeChallenge: z.string().min(43) }));
    return { ticket: call.service.accounts.passkeyTicket(call.user, codeChallenge) };
  }),
  post('/auth/passkeys/register/complete', (call) => {
    const input = call.body(z.object({ code: z.string(), codeVerifier: z.string(), name }));
    // The result isn't used, so a refused code can stop the request only by throwing. That has to
    // happen before the passkey is added.
    call.service.accounts.redeemPasskeyCode(input.code, input.codeVerifier);
    const { world, user } = call;
    const passkey = { id: world.id('pk'), name: input.name, createdAt: world.now(), lastUsedAt: null };
    user.passkeys.push(passkey);
    return { passkey };
  }),
  patch('/auth/passkeys/:passkey', (call) => {
    Object.assign(passkeyOf(call), call.body(z.object({ name })));
  }),
  del('/auth/passkeys/:passkey', (call) => {
    // Looking the passkey up first gives a 404 for an unknown id, where the filter alone would
    // silently change nothing.
    const gone = passkeyOf(call);
    call.user.passkeys = call.user.passkeys.filter((passkey) => passkey !== gone);
  }),
];
