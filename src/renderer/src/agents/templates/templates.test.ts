// @vitest-environment happy-dom
import { TEMPLATE_CATEGORIES, TEMPLATES } from 'service-standin/demo/templates';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setPlatformConfig } from '@/store/state';
import {
  filterAgentTemplates,
  groupTemplates,
  loadAgentTemplateCatalog,
  templateRuntimeFor,
} from './catalog';
import {
  clearPendingTemplate,
  getPendingTemplate,
  markTemplateInstalled,
  reloadPendingTemplate,
  requestTemplateInstall,
} from './pending-template';
import { isValidAgentTemplate, normalizeTemplateCatalog, parseAgentInstallLink } from './template';

const [first] = TEMPLATES;
/**
 * Without an address this passes undefined as the whole configuration, as if the service weren't
 * known yet.
 */
const knowService = (apiBase?: string) =>
  setPlatformConfig((apiBase && { apiBase }) as Parameters<typeof setPlatformConfig>[0]);
const request = vi.fn();

beforeEach(() => {
  // The body of a response can be read only once, so each request gets a new one. It is the first
  // template whatever the address asks for.
  request.mockReset().mockImplementation(async () => Response.json(first));
  vi.stubGlobal('fetch', request);
  knowService('https://api.example');
});
afterEach(() => {
  // The pending template outlives a test, both in memory and in the session storage, unless it is
  // cleared here.
  clearPendingTemplate();
  vi.unstubAllGlobals();
});

// The cases cover both ends of the slug rule: 65 letters are one too many, and neither a leading
// hyphen nor an underscore is allowed. `installer` shows that the path has to match as a whole.
test.each([
  ['zavi-bolm://agents/install?t=Daily-Digest', 'daily-digest'],
  [' ZAVI-BOLM://agents/install/?t=x ', 'x'],
  ['zavi-bolm://agents/install?t=-x', null],
  ['zavi-bolm://agents/install?t=a_b', null],
  [`zavi-bolm://agents/install?t=${'a'.repeat(65)}`, null],
  ['zavi-bolm://agents/install', null],
  ['zavi-bolm://agents/installer?t=x', null],
])('the link %s opens the template %s', (link, slug) => {
  expect(parseAgentInstallLink(link)).toBe(slug);
});

test('invalid templates are left out of the catalog', () => {
  // Each entry breaks one rule: a colour with four digits, a required group without modules, a
  // text without English, and a value that isn't a record.
  const invalid = [
    { ...first, look: { ...first!.look, color: '#abcd' } },
    { ...first, modules: { required: [[]], optional: [] } },
    { ...first, job: { de: 'nur deutsch' } },
    null,
  ];
  expect(invalid.some(isValidAgentTemplate)).toBe(false);
  // Categories that aren't a list become an empty list and don't affect the templates.
  expect(normalizeTemplateCatalog({ templates: [...invalid, first], categories: 'none' })).toEqual({
    categories: [],
    templates: [first],
  });
});

test('a search finds templates that contain every word, including the names of their modules', () => {
  // The suffix exists only in the looked-up name, so a match for `ledger-module` proves that names
  // are searched and not just ids.
  const filter = { lang: 'en' as const, category: null, moduleName: (id: string) => `${id}-module` };
  const find = (query: string) =>
    filterAgentTemplates(TEMPLATES, { ...filter, query }).map(({ slug }) => slug);
  expect(find('  ledger-module   INVOICES ')).toEqual(['invoice-check']);
  // One word without a match is enough to exclude a template.
  expect(find('ledger-module nothing')).toEqual([]);
});

test('templates without a known category are listed last', () => {
  // The stray template is put in first, so its place at the end can only come from the grouping.
  const stray = { ...first!, slug: 'stray', category: 'other' };
  const groups = groupTemplates([stray, ...TEMPLATES], TEMPLATE_CATEGORIES);
  expect(groups.at(-1)).toEqual({ templates: [stray] });
});

test('the default runtime is used if the account for the template’s runtime isn’t connected', () => {
  const codex = TEMPLATES.find(({ runtime }) => runtime === 'codex')!;
  // The other connected account is no substitute: a codex template falls back to `zavi`, not to
  // Claude.
  expect(templateRuntimeFor(codex, { claude: true, codex: false })).toBe('zavi');
  expect(templateRuntimeFor(codex, { claude: false, codex: true })).toBe('codex');
});

test('the catalog is requested once, and again for a retry', async () => {
  request.mockImplementation(async () => Response.json({ templates: TEMPLATES }));
  await loadAgentTemplateCatalog();
  await loadAgentTemplateCatalog();
  expect(request).toHaveBeenCalledTimes(1);
  // `true` asks for a new request although the catalog is already loaded.
  await loadAgentTemplateCatalog(true);
  expect(request).toHaveBeenCalledTimes(2);
});

test('a template whose link arrives before the service’s address is known is loaded later', async () => {
  knowService();
  requestTemplateInstall('morning-brief');
  // Without an address nothing is loading, but the slug stays pending so that the reload can pick
  // it up.
  expect(getPendingTemplate()).toMatchObject({ loading: false, template: null });
  knowService('https://api.example');
  await reloadPendingTemplate();
  expect(getPendingTemplate()?.template).toEqual(first);
  expect(sessionStorage.getItem('bolm.pendingAgentTemplate')).toBe('morning-brief');
  const done = { id: 'a', name: 'Frieda', missing: [] };
  // Finishing the installation of another template must neither mark the pending one as done nor
  // remove it from the session storage.
  markTemplateInstalled('an-earlier-one', done);
  expect(getPendingTemplate()?.done).toBeUndefined();
  markTemplateInstalled('morning-brief', done);
  expect(sessionStorage.getItem('bolm.pendingAgentTemplate')).toBeNull();
});

test('the response for an earlier link is ignored', async () => {
  // A placeholder until the promise below is made; its executor runs immediately and puts the real
  // `resolve` here, so the test decides when the first request is answered.
  let answer = (_: Response) => {};
  request.mockReturnValueOnce(
    new Promise<Response>((resolve) => {
      answer = resolve;
    }),
  );
  requestTemplateInstall('slow-one');
  requestTemplateInstall(first!.slug, first);
  // If this late 404 still counted, it would replace the newer template with null.
  answer(new Response('', { status: 404 }));
  // A timer runs after the waiting promise callbacks, so the late response has been handled by the
  // time of the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(getPendingTemplate()).toMatchObject({ slug: first!.slug, template: first });
});
