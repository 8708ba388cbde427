/*
 * Lets people browse agent templates and creates agents from them. Both the detail route and the
 * creation route look up the slug with templateOf, so an unknown one ends in a 404. Creation takes
 * the texts in the wished language, passes them to addAgent and then reports which modules still
 * need connecting, which doesn't stop the agent from being created.
 */
import { lookIcon } from 'bolm-ui/critter/look';
import { z } from 'zod';
import { TEMPLATE_CATEGORIES, TEMPLATES } from '../demo/templates';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { get, post, type Route } from '../http/route';
import { addAgent } from './agents';

function templateOf(slug: string) {
  const template = TEMPLATES.find((one) => one.slug === slug);
  if (!template) throw notFound('No such template');
  return template;
}

/**
 * Modules within a group are interchangeable, so one connected module satisfies the group. With
 * only "b" connected, [["a", "b"], ["c", "d"]] leaves { module_name: "c", alternatives: ["d"] }.
 */
const missingModules = (call: Call, groups: string[][], org: string | null) => {
  const connected = call.service.modules
    .list({ user: call.user.id, org }, call.lang)
    .flatMap((module) => (module.connected ? [module.module_name] : []));
  return groups
    .filter((group) => !group.some((name) => connected.includes(name)))
    .map(([module_name, ...alternatives]) => ({ module_name, alternatives }));
};

/** Routes for templates of agents. People can browse them before they sign in. */
export const templateRoutes: Route[] = [
  get(
    '/public/bolm/agent-templates',
    () => ({ version: '1', categories: TEMPLATE_CATEGORIES, templates: TEMPLATES }),
    'public',
  ),
  get('/public/bolm/agent-templates/:slug', (call) => templateOf(call.param('slug')), 'public'),
  post('/bolm/agents/from-template', (call) => {
    const { template: slug, ...wish } = call.body(
      z.object({
        template: z.string(),
        lang: z.enum(['de', 'en']),
        runtime: z.enum(['zavi', 'claude_code', 'codex']),
        org_id: z.string().nullable(),
      }),
    );
    const { name, look, job, instructions, modules } = templateOf(slug);
    // The organization comes from the request body, so membership has to be checked before the
    // agent is added.
    if (!call.world.belongs(call.user.id, wish.org_id)) throw notFound('Organization not found');
    const agent = addAgent(call, wish.org_id, {
      name,
      slug: name.toLowerCase(),
      job: job[wish.lang],
      instructions: instructions[wish.lang],
      runtime: wish.runtime,
      avatar_color: look.color,
      icon: lookIcon(look.kind, look.seed),
    });
    return { agent, missing_modules: missingModules(call, modules.required, wish.org_id) };
  }),
];
