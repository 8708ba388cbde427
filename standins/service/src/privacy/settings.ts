/*
 * Stores each organisation's privacy settings in memory and applies changes to them. `of` creates
 * the defaults on first access, and every other method that reads or writes settings goes through
 * it. `view` combines the stored state with the modules, MCP servers and legal status to tell a
 * client what is on and what is available. `change` checks the whole patch before it writes
 * anything, so a rejected patch leaves the settings as they were.
 */
import { PRIVACY_CATEGORIES, type PrivacyPatch } from '@/lib/api/privacy-settings';
import type { FieldMaskSet } from '@/lib/records/field-masks';
import { DECLARED } from '../demo/module-privacy';
import { ServiceError } from '../http/errors';
import type { Legal } from '../legal';
import type { McpServers } from '../world/mcp-servers';
import type { Modules } from '../world/modules';
import type { User } from '../world/types';
import type { World } from '../world/world';

/** An organisation's settings for replacing personal details. */
interface State {
  /**
   * Turns true with the first accepted change, even an empty one, and is not reset here.
   */
  configured: boolean;
  enabled: boolean;
  auto_detect: boolean;
  images: boolean;
  /**
   * Holds only explicit choices. A missing code counts as on, here and in the detection of names
   * and patterns.
   */
  categories: Map<string, boolean>;
  /**
   * A missing module counts as on as well, which is why `code` needs an explicit false in the
   * defaults.
   */
  modules: Map<string, boolean>;
  servers: Map<string, boolean>;
  share: boolean;
  shareChanged: { at: string; by: { name: string } } | null;
  /** Module → the fields of its events that agents don't see. */
  masks: Map<string, FieldMaskSet>;
}

/** The parts of a request that the settings depend on. */
interface Asking {
  user: User;
  lang: 'de' | 'en';
  origin: string;
  world: World;
  service: { legal: Legal; mcp: McpServers; modules: Modules };
}

/**
 * `view` sends this number to the client, which has to return it as `feedback_share_ack` to turn
 * sharing on.
 */
const DPA_VERSION = 3;

export class PrivacySettingsStore {
  private readonly orgs = new Map<string, State>();
  /** The reason why personal details can't be detected, such as `pii_unavailable`. Null if they can. */
  blocked: string | null = null;

  /**
   * Returns the stored state, not a copy; `change` relies on this when it assigns to the fields.
   */
  of(org: string): State {
    let state = this.orgs.get(org);
    if (!state) {
      state = {
        configured: false,
        enabled: false,
        auto_detect: false,
        images: true,
        categories: new Map(),
        modules: new Map([['code', false]]),
        servers: new Map(),
        share: false,
        shareChanged: null,
        masks: new Map([['mail', { redact: [], pseudonymize: ['from.email'] }]]),
      };
      this.orgs.set(org, state);
    }
    return state;
  }

  /**
   * The fallback is a new object on each call, so editing it has no lasting effect; masks are
   * stored through `setMasks`.
   */
  masks = (org: string, module: string): FieldMaskSet =>
    this.of(org).masks.get(module) ?? { redact: [], pseudonymize: [] };
  setMasks = (org: string, module: string, masks: FieldMaskSet) => void this.of(org).masks.set(module, masks);

  /**
   * A deferred question is still pending, so deferring the terms does not count as consent.
   */
  private needsConsent = ({ service, user }: Asking) => service.legal.status(user.id).pending;

  view(call: Asking, org: string) {
    const state = this.of(org);
    const { world, user, lang, service } = call;
    const asker = { user: user.id, org };
    // The first reason wins: a general block, then the missing setting, then consent. With
    // `enabled` off and consent pending, `auto_detect` therefore reports `needs_enabled`.
    const reason = (needs: string | null) =>
      this.blocked ?? needs ?? (this.needsConsent(call) ? 'consent_required' : null);
    const answer = (why: string | null) => ({ available: why === null, reason: why });
    return {
      enabled: state.enabled,
      configured: state.configured,
      auto_detect: state.auto_detect,
      images: state.images,
      categories: Object.fromEntries(
        PRIVACY_CATEGORIES.map((code) => [code, state.categories.get(code) ?? true]),
      ),
      modules: service.modules
        .list(asker, lang)
        .filter(({ org_active, connected }) => org_active && connected)
        .map(({ module_name: name, display_name, icon, category }) => {
          // Modules without a declaration are still listed, with null for the example, the privacy
          // data and the hint.
          const declared = DECLARED[name];
          return {
            name,
            display_name,
            icon,
            category,
            enabled: state.modules.get(name) ?? true,
            example: declared?.example ?? null,
            privacy: declared ? { declared: true, data: declared.data } : null,
            privacy_hint: declared?.hint ?? null,
          };
        }),
      mcp_servers: service.mcp.list(asker).map(({ id, name, url, icon }) => ({
        id,
        name,
        host: url ? new URL(url).host : null,
        icon,
        owner_name: 'Jonas Petersen',
        enabled: state.servers.get(id) ?? true,
      })),
      availability: {
        auto_detect: answer(reason(state.enabled ? null : 'needs_enabled')),
        images: answer(reason(state.auto_detect ? null : 'needs_auto_detect')),
      },
      consent: { required: true, allowed: !this.needsConsent(call), documents: ['terms'] },
      can_edit: world.orgs.get(org)?.members.get(user.id) !== 'member',
      feedback_share: state.share,
      feedback_share_changed: state.shareChanged,
      feedback_share_gate: {
        available: true,
        url: `${call.origin}/legal/dpa?lang=${lang}`,
        dpa_version: DPA_VERSION,
      },
    };
  }

  change(call: Asking, org: string, patch: PrivacyPatch) {
    const state = this.of(org);
    // Uses the same list as `view`, so the ids that a client was shown are the ones accepted here.
    // One unknown id rejects the whole patch.
    const known = new Set(call.service.mcp.list({ user: call.user.id, org }).map(({ id }) => id));
    const servers = Object.entries(patch.mcp_servers ?? {});
    if (servers.some(([id]) => !known.has(id))) {
      throw new ServiceError(404, 'unknown_mcp_server', 'There is no such MCP server.');
    }
    // Only switching on is refused; a patch with `auto_detect: false` passes while detection is
    // blocked.
    if (patch.auto_detect && this.blocked)
      throw new ServiceError(409, this.blocked, 'Detection is not available.');
    if ((patch.auto_detect || patch.images) && this.needsConsent(call)) {
      throw new ServiceError(403, 'legal_consent_required', 'The current terms have to be accepted first.');
    }
    // With version 3 in force, an acknowledgement of 2 or none at all gives a 409. Switching
    // sharing off needs none.
    if (patch.feedback_share && patch.feedback_share_ack !== DPA_VERSION) {
      throw new ServiceError(409, 'dpa_version', 'The agreement has changed.');
    }
    state.configured = true;
    // `??` keeps an explicit false, and only an absent field leaves the old value.
    state.enabled = patch.enabled ?? state.enabled;
    state.auto_detect = patch.auto_detect ?? state.auto_detect;
    state.images = patch.images ?? state.images;
    // Entries are merged one by one, so categories that the patch doesn't name keep their setting.
    for (const [code, on] of Object.entries(patch.categories ?? {})) state.categories.set(code, on);
    for (const [name, on] of Object.entries(patch.modules ?? {})) state.modules.set(name, on);
    for (const [id, { enabled }] of servers) state.servers.set(id, enabled);
    // False counts as a change too, so switching off also records the time and the person's name.
    if (patch.feedback_share !== undefined) {
      const { firstName, lastName } = call.user;
      state.share = patch.feedback_share;
      state.shareChanged = { at: call.world.now(), by: { name: `${firstName} ${lastName}` } };
    }
  }
}
