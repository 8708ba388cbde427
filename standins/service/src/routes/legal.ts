/*
 * Answers questions about legal terms: a public route tells the current terms version, and the
 * consent routes read, accept or defer consent through the legal service, which receives only the
 * user's id.
 */
import { z } from 'zod';
import { get, post, type Route } from '../http/route';
import { TERMS_VERSION } from '../legal';

export const legalRoutes: Route[] = [
  get('/legal/versions/terms', () => ({ currentVersion: TERMS_VERSION }), 'public'),
  post('/legal/accept', () => ({ ok: true }), 'signedIn'),
  get('/legal/consent', (call) => call.service.legal.status(call.user.id), 'signedIn'),
  post(
    '/legal/consent',
    (call) => {
      // The parsed value is not kept: this call holds the body to the schema, which wants at least
      // one document.
      call.body(
        z.object({
          documents: z.array(z.object({ document_type: z.string(), version: z.number() })).min(1),
          locale: z.enum(['de', 'en']),
        }),
      );
      return call.service.legal.accept(call.user.id);
    },
    'signedIn',
  ),
  post('/legal/consent/defer', (call) => call.service.legal.defer(call.user.id), 'signedIn'),
];
