/*
 * Renders the grouped templates as sections of clickable rows, or an empty state if no group holds
 * a template. It keeps no state: a click hands the chosen template to the caller, and resetting
 * the search is the caller's work too.
 */
import { Button } from 'bolm-ui/button';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ModuleIcon } from '@/ui/module-icon';
import { SectionEmpty } from '@/ui/section-states';
import type { TemplateGroup } from './catalog';
import { type AgentTemplate, templateLanguage, templateModuleNames } from './template';

const GALLERY_ROW_MODULE_ICONS = 3;

function TemplateRow({ template, onChoose }: { template: AgentTemplate; onChoose: () => void }) {
  const modules = templateModuleNames(template);
  // With five modules the row shows three icons and '+2'. With three or fewer this is zero or
  // negative, and no number appears.
  const more = modules.length - GALLERY_ROW_MODULE_ICONS;
  // The tagline is also set as the title, so that its full text can be read where the row cuts it
  // off.
  const tagline = template.tagline[templateLanguage()];
  return (
    <button type="button" data-row className="gallery-row" onClick={onChoose}>
      <AgentAvatar {...template.look} size={26} still />
      <span className="gallery-words">
        <b>{template.name}</b>
        <span title={tagline}>{tagline}</span>
      </span>
      <span className="gallery-modules">
        {modules.slice(0, GALLERY_ROW_MODULE_ICONS).map((name) => (
          <ModuleIcon key={name} name={name} size={16} />
        ))}
        {more > 0 && <small>+{more}</small>}
      </span>
    </button>
  );
}

interface GalleryListProps {
  groups: readonly TemplateGroup[];
  onChoose: (template: AgentTemplate) => void;
  /** Clears the search and the filter. Undefined if there is nothing to clear. */
  onReset?: () => void;
}

export function GalleryList({ groups, onChoose, onReset }: GalleryListProps) {
  // Covers both an empty list and groups that are all empty.
  if (!groups.some((group) => group.templates.length > 0)) {
    return (
      <SectionEmpty
        filtered
        title={translate('state.galleryTitle')}
        actions={
          onReset && (
            <Button size="sm" onClick={onReset}>
              {translate('files.reset')}
            </Button>
          )
        }
      >
        {translate('agentGallery.empty')}
      </SectionEmpty>
    );
  }
  // The group without a category gets the empty key and no heading. This relies on there being at
  // most one such group, which groupTemplates ensures.
  return groups.map(({ category, templates }) => (
    <section key={category?.id ?? ''} className="gallery-group">
      {category && <h3>{category.label[templateLanguage()]}</h3>}
      {templates.map((template) => (
        <TemplateRow key={template.slug} template={template} onChoose={() => onChoose(template)} />
      ))}
    </section>
  ));
}
