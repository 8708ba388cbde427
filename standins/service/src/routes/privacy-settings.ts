/*
 * Reads and changes an organisation's privacy settings and the field masks of its modules. Routes
 * that save go through `managed`, while reading and the mask preview need only `orgOf`. The
 * privacy service keeps the state, and the handlers here check bodies and translate between the
 * names in requests and those in the service.
 */
import { z } from 'zod';
import type { FieldMaskSet } from '@/lib/records/field-masks';
import { EVENT_MODULES } from '../demo/module-privacy';
import type { Call } from '../http/call';
import { get, post, put, type Route } from '../http/route';
import { MASK_PLACEHOLDER, masked } from '../privacy/masks';
import { managed, orgOf } from './orgs';

const flags = z.record(z.string(), z.boolean());
/**
 * Every setting may be missing, so a client can send just what it changes, but an unknown key
 * fails the whole request.
 */
const patchBody = z
  .strictObject({
    enabled: z.boolean(),
    auto_detect: z.boolean(),
    images: z.boolean(),
    categories: flags,
    modules: flags,
    mcp_servers: z.record(z.string(), z.strictObject({ enabled: z.boolean() })),
    feedback_share: z.boolean(),
    feedback_share_ack: z.number(),
  })
  .partial();

const maskBody = z.object({ field_paths: z.array(z.string()), pseudonym_paths: z.array(z.string()) });
const masksOf = (call: Call): FieldMaskSet => {
  const { field_paths, pseudonym_paths } = call.body(maskBody);
  // Requests speak of field and pseudonym paths, the service of `redact` and `pseudonymize`. The
  // PUT route below translates back for its response.
  return { redact: field_paths, pseudonymize: pseudonym_paths };
};

export const privacySettingsRoutes: Route[] = [
  get('/orgs/:org/privacy/settings', (call) => call.service.privacy.view(call, orgOf(call).id)),
  put('/orgs/:org/privacy/settings', (call) => {
    const { id } = managed(call);
    call.service.privacy.change(call, id, call.body(patchBody));
    return call.service.privacy.view(call, id);
  }),

  get('/orgs/:org/privacy/field-masks', (call) => {
    const { id, members } = orgOf(call);
    const modules = call.service.modules.list({ user: call.user.id, org: id }, call.lang);
    // Only modules with their own entry in `EVENT_MODULES` are listed; for others, `flatMap`
    // receives an empty array and drops them. `Object.hasOwn` keeps inherited names such as
    // `toString` from counting as entries.
    return {
      can_edit: members.get(call.user.id) !== 'member',
      placeholder: MASK_PLACEHOLDER,
      modules: modules.flatMap(({ module_name, display_name, icon, connected }) =>
        Object.hasOwn(EVENT_MODULES, module_name)
          ? [
              {
                ...EVENT_MODULES[module_name],
                module_name,
                display_name,
                icon,
                in_use: connected,
                masks: call.service.privacy.masks(id, module_name),
              },
            ]
          : [],
      ),
    };
  }),
  put('/orgs/:org/modules/:module/field-masks', (call) => {
    const masks = masksOf(call);
    call.service.privacy.setMasks(managed(call).id, call.param('module'), masks);
    return { field_paths: masks.redact, pseudonym_paths: masks.pseudonymize };
  }),
  post('/orgs/:org/modules/:module/field-masks/preview', (call) => {
    // The result isn't needed. The call is there so that the request fails if it doesn't lead to
    // an organisation.
    orgOf(call);
    // The masks come from the body and are applied to the sample without being saved, so a person
    // can try them first. A module without a sample gives null.
    const original = EVENT_MODULES[call.param('module')]?.sample ?? null;
    return { original, payload: masked(original, masksOf(call)) };
  }),
];
