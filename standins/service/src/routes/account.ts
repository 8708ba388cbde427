/*
 * Defines the routes for a person's profile, settings and e-mail address. Those marked `signedIn`
 * work before the address is confirmed, which the confirmation steps depend on; the settings
 * routes use the default and need a confirmed address. The e-mail routes validate the input and
 * leave the work to the accounts service.
 */
import { z } from 'zod';
import { get, patch, post, type Route } from '../http/route';

export const accountRoutes: Route[] = [
  get(
    '/auth/user/profile',
    (call) => {
      const { user, world } = call;
      const org = world.orgs.get(user.currentOrg ?? '');
      return {
        user: {
          id: user.id,
          email: user.email,
          firstName: user.firstName,
          lastName: user.lastName,
          avatarUrl: null,
          emailVerified: user.emailVerified,
        },
        current_org: org ? { id: org.id, name: org.name, role: org.members.get(user.id) } : null,
        current_org_id: user.currentOrg,
      };
    },
    'signedIn',
  ),
  get('/auth/user/settings', (call) => call.user.settings),
  patch('/auth/user/settings', (call) => {
    const { settings } = call.body(z.object({ settings: z.record(z.string(), z.unknown()) }));
    // Merges at the top level only: keys that weren't sent stay, while a nested object replaces
    // the old one entirely.
    Object.assign(call.user.settings, settings);
    return call.user.settings;
  }),
  get('/auth/email/status', (call) => call.service.accounts.emailStatus(call.user), 'signedIn'),
  post('/auth/email/send', (call) => call.service.accounts.sendMail(call.user), 'signedIn'),
  post(
    '/auth/email/confirm',
    (call) => call.service.accounts.confirmMail(call.user, call.body(z.object({ code: z.string() })).code),
    'signedIn',
  ),
  post(
    '/auth/email/change',
    (call) => call.service.accounts.changeMail(call.user, call.body(z.object({ email: z.email() })).email),
    'signedIn',
  ),
];
