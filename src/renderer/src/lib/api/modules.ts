/*
 * Offers the requests for modules: listing them, saving and testing their configuration, signing
 * in, and reading and accepting their privacy notices. Most paths get the current language
 * appended, because the answers carry texts for display. Calls that may involve a slow check, such
 * as saving, testing and probing, run with LONG_TIMEOUT. Optional values pass through withoutEmpty
 * before they are sent.
 */
import { readModule, readModuleCheck, readSecretProbe } from '@/lib/readers/modules';
import { id } from '@/lib/readers/reader';
import type { ModuleCheck, ModuleLocalLink, ModuleRecord } from '@/lib/records/modules';
import { currentLang } from '@/lib/texts/translate';
import { getClientName } from './client-name';
import { path } from './path';
import { listOf, member, within, withoutEmpty } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

/**
 * The registry answer is only given this type and doesn't pass through a reader here, so the
 * fields aren't checked at run time.
 */
interface ModuleRegistryEntry {
  id: string;
  name: string;
  icon?: string | null;
  color?: string | null;
  category?: string | null;
  translations?: Record<string, { display_name?: string }>;
}

export const moduleEndpoints = (api: Transport) => {
  // Reads the language anew for each request, so a change of language applies from the next call
  // on. The target must not have a query yet: with 'de', '/bolm/modules' becomes
  // '/bolm/modules?lang=de'.
  const inLang = (target: string) => `${target}?lang=${currentLang()}`;
  const readAnswer = within('module', readModule);
  // Combines the saved module with the result of its check. A missing or unreadable check becomes
  // null and doesn't spoil the save, but without a readable module there is no result at all.
  const readSaved = (answer: unknown) => {
    const module = readAnswer(answer);
    return module && { module, check: readModuleCheck(member(answer, 'check')) ?? null };
  };

  return {
    listModules: () => api.req<ModuleRegistryEntry[]>('GET', '/modules/registry'),
    listBolmModules: async (): Promise<ModuleRecord[]> =>
      listOf(await api.req('GET', inLang('/bolm/modules')), 'modules', readModule),
    getBolmModule: async (module: string) =>
      api.read(readAnswer, 'GET', inLang(path`/bolm/modules/${module}`)),
    // The values are sent even if they are empty, while the privacy hash and the connection are
    // left to withoutEmpty.
    saveModuleConfig: async (
      module: string,
      values: Record<string, boolean | string>,
      privacyHash?: string | null,
      connection?: ModuleLocalLink | null,
    ): Promise<{ module: ModuleRecord; check: ModuleCheck | null }> =>
      api.read(
        readSaved,
        'PUT',
        inLang(path`/bolm/modules/${module}/config`),
        {
          values,
          ...withoutEmpty({ privacy_hash: privacyHash, connection }),
        },
        LONG_TIMEOUT,
      ),
    // Disconnecting deletes the same config resource that saveModuleConfig writes, and reads the
    // module from the answer.
    disconnectModule: async (module: string) =>
      api.read(readAnswer, 'DELETE', inLang(path`/bolm/modules/${module}/config`)),
    /** Returns the address of the page on which the person signs in. */
    startModuleOAuth: async (module: string, privacyHash?: string | null) =>
      api.read(
        within('authorize_url', id),
        'POST',
        inLang(path`/bolm/modules/${module}/oauth/start`),
        withoutEmpty({ privacy_hash: privacyHash }),
      ),
    // The cached field is sent in either case: without options it is false, which asks for a new
    // test.
    testModule: async (module: string, options: { cached?: boolean } = {}) =>
      api.read(
        readModuleCheck,
        'POST',
        path`/bolm/modules/${module}/test`,
        {
          cached: Boolean(options.cached),
        },
        LONG_TIMEOUT,
      ),

    /** Lets the service use a password manager item as a test. The response doesn't contain the item's secret value. */
    probeModuleSecret: async (module: string) =>
      api.read(readSecretProbe, 'POST', path`/bolm/modules/${module}/secrets/probe`, {}, LONG_TIMEOUT),

    getModulePrivacy: async (module: string, version?: string | number | null) => {
      const notice = path`/public/modules/${module}/privacy`;
      // Without a version the path ends at the notice itself. With version 3 and language 'de' it
      // becomes '/public/modules/mail/privacy/3?lang=de' for the module 'mail'. The language has
      // to be added last, because it starts the query.
      return api.req<Record<string, unknown>>('GET', inLang(version ? notice + path`/${version}` : notice));
    },
    /** Returns the changed module, or null if the service doesn't send it. */
    acceptModulePrivacy: async (module: string, acceptance: { hash: string; context: 'user' | 'org' }) =>
      readAnswer(
        await api.req('POST', inLang(path`/bolm/modules/${module}/privacy/accept`), {
          hash: acceptance.hash,
          context: acceptance.context,
          ...withoutEmpty({ client: getClientName() }),
        }),
      ) ?? null,
  };
};
