/*
 * Turns HTTP calls about MCP servers into calls of the `mcp` service. Bodies are checked here, and
 * the signed-in routes that work on stored servers pass an `asker`, the user and organisation of
 * the call. Sign-in uses two public routes on one path: the GET shows a page with two buttons, and
 * its script posts the choice back to the same address, where the ticket is finished and a link
 * comes back.
 */
import { z } from 'zod';
import { browserPage } from '../http/browser-page';
import type { Call } from '../http/call';
import { del, get, patch, post, put, type Route } from '../http/route';

const asker = (call: Call) => ({ user: call.user.id, org: call.org });
const id = (call: Call) => call.param('server');

const text = z.string().optional();
const signIn = z.object({ header_name: text, header_value: text, client_id: text, client_secret: text });
/**
 * Extends `signIn`, so connecting and reconnecting take the same credential fields. A reconnect
 * body has only those, and the server is named by the id that `connect` gets as its last argument.
 */
const remote = signIn.extend({ url: z.url(), name: text, auth_type: z.enum(['oauth', 'header', 'none']) });
/**
 * Tools are loose objects: keys besides `name` and `inputSchema` are passed on as they came, where
 * a plain `z.object` would drop them.
 */
const tools = z.array(
  z.looseObject({ name: z.string().min(1), inputSchema: z.record(z.string(), z.unknown()) }),
);
/**
 * Strict at the top level, unlike the tools inside: an unknown key next to `link_id` and `tools`
 * is refused.
 */
const local = z.strictObject({ link_id: z.string().min(1), tools });

export const mcpServerRoutes: Route[] = [
  get('/bolm/mcp-servers', (call) => ({ servers: call.service.mcp.list(asker(call)) })),
  post('/bolm/mcp-servers/probe', (call) =>
    call.service.mcp.probe(call.body(z.object({ url: z.url() })).url),
  ),
  post('/bolm/mcp-servers/local', (call) => {
    // `extend` keeps the schema strict and adds a required name of 1 to 80 characters. The later
    // update of the tools uses `local` alone, so a body with a name is refused there.
    const { link_id, name, tools } = call.body(local.extend({ name: z.string().min(1).max(80) }));
    return { server: call.service.mcp.addLocal(asker(call), link_id, name, tools) };
  }),
  post('/bolm/mcp-servers', (call) => call.service.mcp.connect(asker(call), call.body(remote), call.origin)),
  get('/bolm/mcp-servers/:server', (call) => ({ server: call.service.mcp.view(id(call), asker(call)) })),
  patch('/bolm/mcp-servers/:server', (call) => {
    // Both fields are optional, but a misspelt key is refused, so it can't pass as a change that
    // does nothing.
    const change = call.body(
      z.strictObject({ name: text, approval: z.enum(['never', 'risky', 'always']).optional() }),
    );
    return { server: call.service.mcp.change(asker(call), id(call), change) };
  }),
  del('/bolm/mcp-servers/:server', (call) => call.service.mcp.remove(asker(call), id(call))),
  post('/bolm/mcp-servers/:server/reconnect', (call) =>
    call.service.mcp.connect(asker(call), { url: '', ...call.body(signIn) }, call.origin, id(call)),
  ),
  post('/bolm/mcp-servers/:server/refresh', (call) => {
    // Refreshing goes through the same `change` as an edit and sets just the time of the last
    // check, taken from the world's clock.
    const checked = { last_checked_at: call.world.now() };
    return { server: call.service.mcp.change(asker(call), id(call), checked) };
  }),
  put('/bolm/mcp-servers/:server/local-tools', (call) => {
    const { tools } = call.body(local);
    return { server: call.service.mcp.change(asker(call), id(call), { tools }) };
  }),
  get('/bolm/mcp-servers/:server/agents', (call) => call.service.mcp.useOf(asker(call), id(call))),
  put('/bolm/mcp-servers/:server/agents', (call) => {
    // `blocked_tools` has no default: when it is left out, `setUse` receives undefined, which it
    // can tell from an empty list.
    const { agent_ids, blocked_tools } = call.body(
      z.strictObject({ agent_ids: z.array(z.string()), blocked_tools: z.array(z.string()).optional() }),
    );
    return { server: call.service.mcp.setUse(asker(call), id(call), agent_ids, blocked_tools) };
  }),
  get(
    '/mcp-sign-in/:ticket',
    (call) =>
      browserPage({
        lang: call.lang,
        title: 'MCP',
        body: '<button data-allowed="1">OK</button><button>✕</button>',
        script: `
  for (const button of document.querySelectorAll('button')) button.onclick = async () => {
    const body = JSON.stringify({ allowed: Boolean(button.dataset.allowed) });
    const answer = await fetch(location.pathname, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body });
    if (answer.ok) back((await answer.json()).link, 'Zavi Bolm');
  };`,
      }),
    'public',
  ),
  post(
    '/mcp-sign-in/:ticket',
    (call) => {
      // The OK button carries `data-allowed="1"`, which the page turns into true; the other button
      // has no such attribute and sends false. A refusal therefore also arrives here and finishes
      // the ticket.
      const { allowed } = call.body(z.object({ allowed: z.boolean() }));
      // No user is passed on, since the route is public: the ticket from the path has to identify
      // the sign-in.
      return { link: call.service.mcp.finishSignIn(call.param('ticket'), allowed) };
    },
    'public',
  ),
];
