/*
 * Manages three lists per organisation: terms that have to be replaced, exceptions that must not
 * be, and the pseudonyms in use. Each handler gets the lists from `lists` or `managedLists`, finds
 * its entry with `one` and checks for duplicates with `unique` before it writes. Entries are
 * changed in place, so the checks have to come before the first write. Comparisons of terms and
 * values use `normalizeTerm` on both sides, so spellings that normalise to the same text count as
 * equal.
 */
import { normalizeTerm } from 'bolm-ui/privacy/excluded-terms';
import { z } from 'zod';
import { entityCode } from '@/rules/entity-types';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';
import { managed, orgOf } from './orgs';

const lists = (call: Call) => call.service.pseudonyms.of(orgOf(call).id);
const managedLists = (call: Call) => call.service.pseudonyms.of(managed(call).id);
/**
 * Trimming comes before the length check, so a text of nothing but spaces is refused as empty.
 */
const text = z.string().trim().min(1).max(200);
const term = z.object({ entity_value: text, entity_type: z.string() });
const exception = z.object({ term: text, label: z.string().nullable() });

function one<T extends { id: string }>(call: Call, all: T[]): T {
  const found = all.find(({ id }) => id === call.param('id'));
  if (!found) throw notFound();
  return found;
}

/**
 * `one` throws for an unknown id before `indexOf` runs. Otherwise an index of -1 would make
 * `splice` remove the last entry.
 */
const remove = <T extends { id: string }>(call: Call, all: T[]) =>
  void all.splice(all.indexOf(one(call, all)), 1);

/**
 * Throws a 409 if another entry has the same normalised value. When an entry is edited, it is
 * passed as `own` and skipped, so it can keep its value or change only its spelling.
 */
function unique<T extends { id: string }>(all: T[], value: string, read: (each: T) => string, own?: T): void {
  const taken = all.some((each) => each !== own && normalizeTerm(read(each)) === normalizeTerm(value));
  if (taken) throw new ServiceError(409, 'exists', 'This exists already.');
}

export const pseudonymRoutes: Route[] = [
  get('/orgs/:org/privacy/entities', (call) => ({ entities: lists(call).terms })),
  post('/orgs/:org/privacy/entities', (call) => {
    // The object stays whole here because `exceptions` is reassigned below. With a destructured
    // variable, the assignment would not reach the stored lists.
    const own = managedLists(call);
    const body = call.body(term);
    // This comes before both writes, so a duplicate term leaves the terms and the exceptions as
    // they were.
    unique(own.terms, body.entity_value, (each) => each.entity_value);
    const added = { id: call.world.id('term'), ...body };
    own.terms.unshift(added);
    // A term that has to be replaced can't be an exception at the same time.
    own.exceptions = own.exceptions.filter(
      (each) => normalizeTerm(each.term) !== normalizeTerm(body.entity_value),
    );
    return added;
  }),
  patch('/orgs/:org/privacy/entities/:id', (call) => {
    const { terms } = managedLists(call);
    const old = one(call, terms);
    const change = call.body(term.partial());
    // A change of the type alone carries no value and needs no duplicate check.
    if (change.entity_value) unique(terms, change.entity_value, (each) => each.entity_value, old);
    return Object.assign(old, change);
  }),
  del('/orgs/:org/privacy/entities/:id', (call) => remove(call, managedLists(call).terms)),

  post('/orgs/:org/privacy/preview', (call) =>
    call.service.pseudonyms.preview(
      orgOf(call).id,
      call.body(z.object({ text: z.string().max(100_000) })).text,
    ),
  ),
  post('/orgs/:org/privacy/feedback', (call) => {
    const { id } = orgOf(call);
    const body = call.body(
      z.object({
        kind: z.enum(['not_pii', 'missed']),
        term: text,
        type: z.string().nullish(),
        share: z.boolean(),
        text: z.string().optional(),
        start: z.number().optional(),
        end: z.number().optional(),
      }),
    );
    const allowed = call.service.privacy.of(id).share;
    // If a person wants to share but the organisation doesn't allow it, the answer has `stored:
    // false`, `share_available: false` and `share_blocked: 'org_disabled'`. Without the wish to
    // share, the last field is left out, because spreading `false` adds nothing.
    const answer = {
      stored: body.share && allowed,
      share_available: allowed,
      ...(body.share && !allowed && { share_blocked: 'org_disabled' }),
    };
    // A missed term changes no list here. Only `not_pii` goes on to create an exception.
    if (body.kind === 'missed') return answer;
    const { exceptions } = lists(call);
    // Reporting the same term again returns the existing exception with its old label instead of
    // adding a second one.
    let found = exceptions.find((each) => normalizeTerm(each.term) === normalizeTerm(body.term));
    if (!found) {
      found = { id: call.world.id('exception'), term: body.term, label: body.type ?? null };
      exceptions.unshift(found);
    }
    return { ...answer, exception: found };
  }),

  get('/orgs/:org/privacy/exceptions', (call) => ({ exceptions: lists(call).exceptions })),
  patch('/orgs/:org/privacy/exceptions/:id', (call) => {
    const { exceptions } = lists(call);
    const old = one(call, exceptions);
    const change = call.body(exception.partial());
    if (change.term) unique(exceptions, change.term, (each) => each.term, old);
    return Object.assign(old, change);
  }),
  del('/orgs/:org/privacy/exceptions/:id', (call) => remove(call, lists(call).exceptions)),

  get('/orgs/:org/privacy/pseudonyms', (call) => ({ pseudonyms: lists(call).keys })),
  post('/orgs/:org/privacy/pseudonyms/lookup', (call) => {
    const { keys, exceptions } = managedLists(call);
    const value = normalizeTerm(call.body(z.object({ value: text })).value);
    const found = keys.find((each) => normalizeTerm(each.value) === value);
    const excluded = exceptions.some((each) => normalizeTerm(each.term) === value);
    // `excluded` tells that the value is also an exception. Without a pseudonym the answer is
    // null, even if such an exception exists.
    return { pseudonym: found ? { ...found, excluded } : null };
  }),
  patch('/orgs/:org/privacy/pseudonyms/:id', (call) => {
    const { keys } = managedLists(call);
    const old = one(call, keys);
    const change = call.body(z.object({ entity_type: z.string(), placeholder: z.string() }).partial());
    // All checks work on this copy. The stored entry changes only in the last step, so a refused
    // request leaves it untouched.
    const next = { ...old, ...change };
    // With `PER_ab12` stored and a new type whose code is `ORG`, `slice(3)` keeps `_ab12` and the
    // result is `ORG_ab12`. This relies on codes of exactly three characters.
    const code = entityCode(next.entity_type);
    // The placeholder begins with the code of its type, so it follows a change of the type.
    if (!change.placeholder) next.placeholder = `${code}${next.placeholder.slice(3)}`;
    // A placeholder sent by the client has to fit the type as well. For the code `ORG`, `ORG_ab12`
    // passes, while `ORG_AB12` and `ORG_abc` don't.
    if (!new RegExp(`^${code}_[a-z0-9]{4}$`).test(next.placeholder)) {
      throw new ServiceError(400, 'invalid_key', 'The key does not fit its kind.');
    }
    unique(keys, next.placeholder, (each) => each.placeholder, old);
    return Object.assign(old, next, { edited: true });
  }),
  del('/orgs/:org/privacy/pseudonyms/:id', (call) => remove(call, managedLists(call).keys)),
];
