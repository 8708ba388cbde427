/*
 * Connects accounts to modules and settles which modules an organisation and its agents may use.
 * `asker` says for whom, `moduleOf` finds the module from the path, and the `modules` service
 * holds the state. Saving credentials, starting a sign-in and activating for an organisation first
 * pass `needConsent`. A sign-in runs from `oauth/start`, which issues a ticket, to the public
 * provider page, whose buttons post to the page's own path and end in `finishSignIn`.
 */
import { z } from 'zod';
import { moduleRegistry } from '../demo/modules';
import { browserPage } from '../http/browser-page';
import type { Call } from '../http/call';
import { del, get, post, put, type Route } from '../http/route';
import { managed } from './orgs';

const asker = (call: Call) => ({ user: call.user.id, org: call.org });
const moduleOf = (call: Call) => call.service.modules.row(call.param('module'));
/**
 * Reads the state anew on each call, so routes that change a module must call it after the change
 * to return the result.
 */
const view = (call: Call) => call.service.modules.view(asker(call), moduleOf(call), call.lang);

/**
 * Adds the asker's MCP servers to the question, so the `modules` service gets them without
 * fetching them itself. Both agent routes answer with this.
 */
const connections = (call: Call, agent: string) =>
  call.service.modules.connections(asker(call), agent, call.lang, call.service.mcp.list(asker(call)));

const consent = z.object({ privacy_hash: z.string().optional() });
const texts = z.array(z.string());
const localLink = z.object({
  way: z.enum(['desktop', 'token']),
  device_id: z.string().optional(),
  device_name: z.string().optional(),
  account: z.string().optional(),
  vaults: z.array(z.object({ id: z.string(), title: z.string() })).optional(),
});

/**
 * The titles are halves of a sentence: the German verb goes behind the module's name, the English
 * words go before it.
 */
const WORDS = {
  de: { title: 'anmelden', allow: 'Zugriff erlauben', deny: 'Ablehnen', back: 'Zurück zur App' },
  en: { title: 'Sign in to', allow: 'Allow access', deny: 'Deny', back: 'Back to the app' },
};

/**
 * Serves both switches of an organisation. Only switching on asks for consent and reads a body;
 * switching off does neither.
 */
function switchFor(call: Call, on: boolean) {
  // Takes the organisation from the path, not from the caller's current context, and `managed`
  // stops anyone who isn't an admin or the owner.
  const place = { user: call.user.id, org: managed(call).id };
  const { id } = moduleOf(call);
  if (on) call.service.modules.needConsent(place, id, call.lang, call.body(consent).privacy_hash);
  call.service.modules.allow(place, id, on);
}

/** Routes for people's modules, and for the modules that agents use. */
export const moduleRoutes: Route[] = [
  get('/modules/registry', (call) => moduleRegistry(call.lang)),
  get('/bolm/modules', (call) => ({ modules: call.service.modules.list(asker(call), call.lang) })),
  get('/bolm/modules/:module', (call) => ({ module: view(call) })),
  put('/bolm/modules/:module/config', (call) => {
    // One body carries the consent, the field values as text or booleans, and optionally a link to
    // a local source.
    const { values, privacy_hash, connection } = call.body(
      consent.extend({
        values: z.record(z.string(), z.union([z.string(), z.boolean()])),
        connection: localLink.optional(),
      }),
    );
    const { modules } = call.service;
    const { id } = moduleOf(call);
    // The result isn't used, so a missing consent can stop the request only by a throw. It has to
    // stand before `connect`, or the credentials would be stored by then.
    modules.needConsent(asker(call), id, call.lang, privacy_hash);
    modules.connect(asker(call), id, 'credentials', values, connection);
    // The last argument is the `cached` flag of the test route: false asks for a fresh check,
    // since an earlier result would belong to the old credentials.
    const check = modules.test(asker(call), id, false);
    return { module: view(call), check };
  }),
  del('/bolm/modules/:module/config', (call) => {
    call.service.modules.disconnect(asker(call), moduleOf(call).id);
    return { module: view(call) };
  }),
  post('/bolm/modules/:module/test', (call) => {
    const { cached } = call.body(z.object({ cached: z.boolean() }));
    return call.service.modules.test(asker(call), moduleOf(call).id, cached);
  }),
  post('/bolm/modules/:module/secrets/probe', (call) => {
    const { local } = view(call);
    // Only a desktop link has a device to ask. Any other module gets the fixed sample answer
    // below.
    if (local?.way === 'desktop') return call.service.secrets.probe(call.user.id, local.device_id ?? '');
    return { field: 'password', item_title: 'Großhandel', has_website: true };
  }),
  post('/bolm/modules/:module/oauth/start', (call) => {
    const { id } = moduleOf(call);
    // Without consent no ticket is issued, so nothing can reach the provider page.
    call.service.modules.needConsent(asker(call), id, call.lang, call.body(consent).privacy_hash);
    const ticket = call.service.modules.startSignIn(asker(call), id);
    const { host } = call.request.headers;
    // Must match the path of the public provider routes below. The host comes from the request, so
    // the link leads back to the address the client used, and `lang` keeps the page in the
    // caller's language.
    return { authorize_url: `http://${host}/providers/${id}/${ticket}?lang=${call.lang}` };
  }),
  get(
    '/providers/:module/:ticket',
    (call) => {
      const words = WORDS[call.lang];
      // Module names are pairs, German first and English second.
      const name = moduleOf(call).name[call.lang === 'de' ? 0 : 1];
      // The script posts to its own path, so the GET and POST routes must share one. Only the
      // first button has `data-allowed` and sends true; the other sends false. `JSON.stringify`
      // makes the label a quoted script literal.
      return browserPage({
        lang: call.lang,
        title: call.lang === 'de' ? `Bei ${name} ${words.title}` : `${words.title} ${name}`,
        body: `<button data-allowed="1">${words.allow}</button><button>${words.deny}</button>`,
        script: `
  for (const button of document.querySelectorAll('button')) button.onclick = async () => {
    const answer = await fetch(location.pathname, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ allowed: Boolean(button.dataset.allowed) }),
    });
    if (answer.ok) back((await answer.json()).link, ${JSON.stringify(words.back)});
  };`,
      });
    },
    'public',
  ),
  post(
    '/providers/:module/:ticket',
    (call) => {
      // A refusal is posted as well, with false, so the ticket gets finished either way and the
      // page receives a link back.
      const { allowed } = call.body(z.object({ allowed: z.boolean() }));
      return { link: call.service.modules.finishSignIn(call.param('ticket'), allowed) };
    },
    'public',
  ),
  get(
    '/public/modules/:module/privacy',
    (call) => call.service.modules.document(call.param('module')),
    'public',
  ),
  post('/bolm/modules/:module/privacy/accept', (call) => {
    const { hash } = call.body(z.object({ hash: z.string(), context: z.enum(['user', 'org']) }));
    call.service.modules.accept(asker(call), moduleOf(call).id, hash, call.lang);
    return { module: view(call) };
  }),
  post('/orgs/:org/modules/:module/activate', (call) => switchFor(call, true)),
  post('/orgs/:org/modules/:module/deactivate', (call) => switchFor(call, false)),

  get('/bolm/agents/:agent/connections', (call) => {
    // Resolves the agent for the calling user before its id is used for any module.
    const { id } = call.world.agent(call.param('agent'), call.user.id);
    const { include_inactive } = call.query(z.object({ include_inactive: z.string().optional() }));
    const all = connections(call, id);
    // Modules that are not active in the organisation are left out unless the query asks for them.
    return { modules: all.filter(({ org_active }) => include_inactive || org_active) };
  }),
  put('/bolm/agents/:agent/connections', (call) => {
    const { id } = call.world.agent(call.param('agent'), call.user.id);
    // A missing `blocked_tools` becomes an empty list, so leaving it out means that nothing is
    // blocked.
    const { modules } = call.body(
      z.object({
        modules: z.array(
          z.object({
            module_name: z.string(),
            enabled: z.boolean(),
            events: texts,
            polling: texts,
            blocked_tools: texts.default([]),
          }),
        ),
      }),
    );
    // Splits each item: the name selects the module, `blocked_tools` is passed on as `blocked`,
    // and `use` keeps `enabled`, `events` and `polling`. Modules that the body doesn't name are
    // not touched by this loop.
    for (const { module_name, blocked_tools: blocked, ...use } of modules) {
      call.service.modules.setUse(id, module_name, { ...use, blocked });
    }
    // Read after the loop, so the answer shows the settings just made.
    return { modules: connections(call, id) };
  }),
];
