/*
 * Offers the routes that work without a session: signing in by password, second factor or passkey,
 * registering, asking for a password reset, and reading the client policy. All are marked
 * `public`, and most check the body and pass it to `accounts`. Signing in with a passkey runs from
 * the page over `/finish`, which hands a code to the application by link, to `/exchange`, where
 * the application redeems it with its verifier.
 */
import { z } from 'zod';
import { addGuide } from '../demo/guide';
import { Reply } from '../http/reply';
import { get, post, type Route } from '../http/route';
import { TERMS_VERSION } from '../legal';
import { passkeyPage } from './passkey-page';

export const signInRoutes: Route[] = [
  post(
    '/auth/login',
    (call) => {
      const { email, password } = call.body(z.object({ email: z.string(), password: z.string() }));
      return call.service.accounts.login(email, password);
    },
    'public',
  ),
  post(
    '/auth/2fa/verify',
    (call) => {
      const { challengeToken, code } = call.body(z.object({ challengeToken: z.string(), code: z.string() }));
      return call.service.accounts.verifySecondFactor(challengeToken, code);
    },
    'public',
  ),
  get('/auth/passkey', (call) => passkeyPage(call.lang), 'public'),
  post(
    '/auth/passkey/finish',
    (call) => {
      const { cc, ct, ticket, outcome } = call.body(
        z.object({
          cc: z.string().min(43).nullish(),
          ct: z.string().nullish(),
          ticket: z.string().nullish(),
          outcome: z.enum(['code', 'late', 'cancelled', 'unknown']),
        }),
      );
      // A ticket means that a signed-in person is adding a passkey; without one, the page was
      // opened to sign in. The application learns which from `mode`.
      const answer = new URLSearchParams({ mode: ticket ? 'register' : 'login' });
      // `late` also yields a code, and the outcome is passed on so that `accounts` can treat it
      // differently. The other two outcomes give an error and no code, for example
      // `mode=login&error=cancelled`.
      if (outcome === 'code' || outcome === 'late') {
        const { accounts } = call.service;
        const code = ticket
          ? accounts.ticketCode(ticket, outcome)
          : accounts.passkeyCode(cc ?? '', ct ?? null, outcome);
        answer.set('code', code);
      } else answer.set('error', outcome);
      return { link: `zavi-bolm://auth/passkey?${answer}` };
    },
    'public',
  ),
  post(
    '/auth/passkey/exchange',
    (call) => {
      const { code, codeVerifier } = call.body(z.object({ code: z.string(), codeVerifier: z.string() }));
      return call.service.accounts.exchangePasskey(code, codeVerifier);
    },
    'public',
  ),
  post(
    '/auth/register',
    (call) => {
      // `acceptedTerms` has to equal the current version of the terms, so a client that showed
      // another version can't register anyone.
      const input = call.body(
        z.object({
          name: z.string().trim().min(1),
          email: z.email(),
          password: z.string().min(8),
          acceptedTerms: z.literal(TERMS_VERSION),
          ageConfirmed: z.literal(true),
          locale: z.enum(['de', 'en']),
        }),
      );
      // The first word becomes the first name and the rest the last name: `Mia Lea Muster` gives
      // `Mia` and `Lea Muster`. A single word leaves the last name empty.
      const [firstName = input.name, ...rest] = input.name.split(/\s+/);
      const { accounts, world } = call.service;
      const user = accounts.register({ ...input, firstName, lastName: rest.join(' ') });
      // The guide belongs to the new user and not to an organisation, so it needs the id that
      // `register` has just returned.
      addGuide(world, { org_id: null, owner_id: user.id }, input.locale);
      return { ...accounts.session(user), legalAccepted: ['terms'] };
    },
    'public',
  ),
  post(
    '/auth/password-reset/request',
    // The response is the same for every address, so that nobody can find out who has an account.
    (call) => void call.body(z.object({ email: z.email() })),
    'public',
  ),
  get(
    '/public/bolm/client-policy',
    () => {
      // Both platforms share this policy. The null fields name no newer version, download or
      // message.
      const policy = {
        min_supported: '0.0.1',
        recommended: null,
        latest: null,
        download_url: null,
        message: null,
      };
      return { platforms: { mac: policy, windows: policy } };
    },
    'public',
  ),
  get(
    '/',
    () => Reply.html(200, '<!doctype html><title>Zavi</title><p>Service with demo data.</p>'),
    'public',
  ),
];
