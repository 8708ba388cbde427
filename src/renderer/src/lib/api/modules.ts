import { currentLang } from '@/lib/texts/translate';
import { given, member } from './answers';
import { getClientName } from './client-name';
import { path } from './path';
import type { Transport } from './transport';

export interface ModuleRegistryEntry {
  id: string;
  name: string;
  icon?: string | null;
  color?: string | null;
  category?: string | null;
}

export interface ModuleField {
  key: string;
  label: string;
  description?: string;
  type: 'switch' | 'textarea' | (string & {});
  required?: boolean;
  secret?: boolean;
  /** A secret value is stored at the service. */
  has_value?: boolean;
  value?: boolean | string | null;
  placeholder?: string;
  file_accept?: string;
}

export interface ModuleCheck {
  ok: boolean;
  tool?: string;
  tools_count?: number;
  duration_ms?: number;
  checked_at: string;
  error?: string | null;
}

/** How the service reaches a module that lives on a person's computer. */
export interface ModuleLocalLink {
  way: 'desktop' | 'token';
  device_id?: string;
  device_name?: string;
  account?: string;
  vaults?: { id: string; title: string }[];
}

interface PrivacyNoticeInfo {
  available: boolean;
  hash?: string | null;
  url?: string | null;
  provider?: { type: string; name?: string } | null;
}

export interface ModuleRecord {
  module_name: string;
  display_name: string;
  description?: string;
  category?: string | null;
  icon?: string | null;
  auth: 'oauth' | 'credentials' | 'none';
  /** With `oauth`: the person may use an own token instead. */
  manual?: boolean;
  status: 'connected' | 'error' | 'not_connected' | 'not_activated' | (string & {});
  connected: boolean;
  source?: 'user' | 'org' | null;
  via?: string | null;
  org_active?: boolean;
  retired?: { message: string } | null;
  pre_install_url?: string | null;
  local?: ModuleLocalLink | null;
  fields?: ModuleField[];
  check?: ModuleCheck | null;
  agents?: { id: string; name: string }[];
  updated_at?: string | null;
  privacy_notice?: PrivacyNoticeInfo | null;
  reconnect?: { message: string } | null;
}

export interface ModuleSecretProbe {
  field: 'password' | 'username' | 'totp';
  item_title: string;
  has_website: boolean;
}

export const moduleEndpoints = (api: Transport) => {
  const inLang = (target: string) => `${target}?lang=${currentLang()}`;
  const moduleOf = (answer: unknown) => member<ModuleRecord>(answer, 'module');

  return {
    listModules: () => api.req<ModuleRegistryEntry[]>('GET', '/modules/registry'),
    listBolmModules: () => api.req<{ modules: ModuleRecord[] }>('GET', inLang('/bolm/modules')),
    getBolmModule: async (module: string) =>
      moduleOf(await api.req('GET', inLang(path`/bolm/modules/${module}`))),
    saveModuleConfig: async (
      module: string,
      values: Record<string, boolean | string>,
      privacyHash?: string | null,
      connection?: ModuleLocalLink | null,
    ) =>
      api.req<{ module: ModuleRecord; check?: ModuleCheck | null }>(
        'PUT',
        inLang(path`/bolm/modules/${module}/config`),
        { values, ...given({ privacy_hash: privacyHash, connection }) },
      ),
    probeModuleSecret: async (module: string) =>
      api.req<ModuleSecretProbe>('POST', path`/bolm/modules/${module}/secrets/probe`, {}),
    disconnectModule: async (module: string) =>
      moduleOf(await api.req('DELETE', inLang(path`/bolm/modules/${module}/config`))),
    /** Yields the page where the person signs in. */
    startModuleOAuth: async (module: string, privacyHash?: string | null) => {
      const target = inLang(path`/bolm/modules/${module}/oauth/start`);
      return member<string>(
        await api.req('POST', target, given({ privacy_hash: privacyHash })),
        'authorize_url',
      );
    },
    testModule: async (module: string, options: { cached?: boolean } = {}) =>
      api.req<ModuleCheck>('POST', path`/bolm/modules/${module}/test`, { cached: Boolean(options.cached) }),

    getModulePrivacy: async (module: string, version?: string | number | null) => {
      const notice = path`/public/modules/${module}/privacy`;
      return api.req<Record<string, unknown>>('GET', inLang(version ? notice + path`/${version}` : notice));
    },
    acceptModulePrivacy: async (module: string, acceptance: { hash: string; context: 'user' | 'org' }) =>
      api.req<{ module?: ModuleRecord } | undefined>(
        'POST',
        inLang(path`/bolm/modules/${module}/privacy/accept`),
        {
          hash: acceptance.hash,
          context: acceptance.context,
          ...given({ client: getClientName() }),
        },
      ),
  };
};
