/*
 * Lets the person search the agent templates, narrow them to a category and pick one to install.
 * The catalog is loaded once when the dialog opens; the category and the query then filter it on
 * each render, without further requests. The search field and the rows form one column for the
 * keyboard: typing leads to the field, and the arrow keys move through the rows. Choosing a
 * template closes the dialog and passes the template to `requestTemplateInstall`.
 */
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { SearchField } from 'bolm-ui/search-field';
import { Skeleton } from 'bolm-ui/skeleton';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { DialogShell } from '@/ui/dialog-shell';
import { SectionEmpty, SectionError } from '@/ui/section-states';
import { SegmentedControl } from '@/ui/segmented-control';
import { filterAgentTemplates, groupTemplates, loadAgentTemplateCatalog } from './catalog';
import { GalleryList } from './gallery-list';
import { setTemplateGalleryOpen } from './gallery-open';
import { requestTemplateInstall } from './pending-template';
import { type AgentTemplate, type AgentTemplateCatalog, templateLanguage } from './template';
import { useModuleName } from './use-module-name';
import './texts';
import './gallery.css';

/**
 * The control needs a string for each option, while the state uses null for “no category”. This
 * value translates between the two.
 */
const GALLERY_ALL_CATEGORIES = '__all';

function useCatalog() {
  const [catalog, setCatalog] = useState<AgentTemplateCatalog | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const [retrying, setRetrying] = useState(false);
  // The old failure is cleared only after a success, so the error and its retry button stay in
  // place during a retry. `retrying` is true only for a forced load, not for the first one.
  const load = async (force: boolean) => {
    setRetrying(force);
    try {
      setCatalog(await loadAgentTemplateCatalog(force));
      setFailure(null);
    } catch (reason) {
      setFailure(reason);
    }
    setRetrying(false);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads the catalog once
  useEffect(() => void load(false), []);
  return { catalog, failure, retrying, retry: () => void load(true) };
}

/**
 * Tells whether a key press should go to the search field. Names such as “Enter” have more than
 * one character and don't count. Space is left out because it presses a focused button, and so are
 * keys typed into a text field, which already has the focus.
 */
const isTypedCharacter = ({ key, target }: KeyboardEvent) =>
  [...key].length === 1 && key !== ' ' && !(target as HTMLElement).matches('input,textarea');

/** The dialog in which the person browses the agent templates. */
export function AgentGallery() {
  const { catalog, failure, retrying, retry } = useCatalog();
  const [category, setCategory] = useState<string | null>(null);
  const [query, setQuery] = useState('');
  const moduleName = useModuleName();
  const search = useRef<HTMLInputElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const lang = templateLanguage();
  const close = () => setTemplateGalleryOpen(false);

  const templates = catalog?.templates ?? [];
  const found = filterAgentTemplates(templates, { lang, category, query, moduleName });
  const categories = catalog?.categories ?? [];
  // Looks at all templates rather than the ones found, so the categories don't come and go while
  // the person types.
  const used = categories.filter(({ id }) => templates.some((template) => template.category === id));
  // Within a chosen category, the templates form a single group that carries no category.
  const groups = category === null ? groupTemplates(found, used) : [{ templates: found }];

  const choose = (template: AgentTemplate) => {
    close();
    requestTemplateInstall(template.slug, template);
  };
  const reset = () => {
    setCategory(null);
    setQuery('');
    // The button for the reset goes away along with the filters, so the focus needs a new place.
    search.current?.focus();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    // Leaves shortcuts alone, and also keys that belong to an input method: an Enter that confirms
    // a composed word must not choose a template.
    if (event.metaKey || event.ctrlKey || event.altKey || event.nativeEvent.isComposing) return;
    // Read from the page at each key press, so the order is the one on screen, across all groups.
    const rows = [...(content.current?.querySelectorAll<HTMLElement>('[data-row]') ?? [])];
    const at = rows.indexOf(event.target as HTMLElement);
    const inSearch = event.target === search.current;
    if (event.key === 'Enter' && inSearch && found[0]) {
      event.preventDefault();
      return choose(found[0]);
    }
    // The search field gets the focus in time to receive the typed character.
    if (isTypedCharacter(event)) return search.current?.focus();
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // Outside the rows, only the down arrow in the search field counts. There, `at` is -1, and a
    // step of 1 leads to row 0.
    if (!step || (at < 0 && !(inSearch && step === 1))) return;
    event.preventDefault();
    // Up from row 0 gives -1 and returns to the search field. Down from the last row finds no
    // element, so the focus stays.
    const next = at + step < 0 ? search.current : rows[at + step];
    next?.focus();
    next?.scrollIntoView({ block: 'nearest' });
  };

  const list = () => {
    if (failure) {
      return (
        <SectionError
          error={failure}
          title={translate('agentGallery.loadFailed')}
          onRetry={retry}
          retrying={retrying}
        />
      );
    }
    // Concerns a catalog without templates; a search without matches is left to the list below.
    // While the catalog is null, the code goes on and shows the search field above the skeleton.
    if (catalog && templates.length === 0) {
      return (
        <SectionEmpty icon="board" title={translate('agentGallery.noneTitle')}>
          {translate('agentGallery.none')}
        </SectionEmpty>
      );
    }
    return (
      <>
        <div className="gallery-tools">
          <SearchField
            ref={search}
            data-autofocus
            placeholder={translate('agentGallery.search')}
            value={query}
            onChange={setQuery}
          />
          {used.length > 0 && (
            <SegmentedControl
              size="sm"
              label={translate('agentGallery.categories')}
              value={category ?? GALLERY_ALL_CATEGORIES}
              options={[
                { value: GALLERY_ALL_CATEGORIES, label: translate('agentGallery.all') },
                ...used.map(({ id, label }) => ({ value: id, label: label[lang] })),
              ]}
              onChange={(id) => setCategory(id === GALLERY_ALL_CATEGORIES ? null : id)}
            />
          )}
        </div>
        <div className="gallery-list bw-scroll">
          <LoadingSwitch loading={catalog === null} placeholder={<GallerySkeleton />}>
            <GalleryList
              groups={groups}
              onChoose={choose}
              onReset={category !== null || query.trim() ? reset : undefined}
            />
          </LoadingSwitch>
        </div>
      </>
    );
  };

  return (
    <DialogShell
      size="wide"
      title={translate('agentGallery.title')}
      subtitle={translate('agentGallery.lead')}
      onClose={close}
      onEscapeKeyDown={(event) => {
        // With text in the search field, Escape clears it first. With an empty query or the focus
        // elsewhere, the key keeps its usual effect.
        if (!query || event.target !== search.current) return;
        event.preventDefault();
        setQuery('');
      }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus among its controls */}
      <div ref={content} className="gallery" onKeyDown={onKeyDown}>
        {list()}
      </div>
    </DialogShell>
  );
}

/**
 * The rows never change their order, so their index is enough as a key.
 */
const GallerySkeleton = () => (
  <div className="gallery-skeleton" role="status" aria-label={translate('loading')}>
    {Array.from({ length: 7 }, (_, row) => (
      <Skeleton key={row} h={44} r={8} />
    ))}
  </div>
);
