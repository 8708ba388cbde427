/*
 * Renders one module as a collapsible card, with its state in the header and the tools, field
 * rows, path form and preview in the body. The card keeps no masks of its own: it derives counts,
 * rows and recommendations from `masks` and hands a complete new set back to its parent. Tools for
 * the whole module report through `onChange`, changes to one field through `onChangeField`. A
 * search narrows the rows, while the preview still gets the full list.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Group } from 'bolm-ui/group';
import { Icon } from 'bolm-ui/icon';
import { Notice } from 'bolm-ui/notice';
import { useId } from 'react';
import type { FieldMaskModule, FieldMaskSet } from '@/lib/records/field-masks';
import { hasText, translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import { ModuleIcon } from '@/ui/module-icon';
import { AddCustomFieldPath } from './add-field-path';
import { FieldMaskPreview } from './field-mask-preview';
import { FieldMaskRow } from './field-mask-row';
import {
  eventName,
  fieldMaskCount,
  fieldMaskMode,
  fieldMatches,
  maskFieldRows,
  maskModuleName,
  NO_MASKS,
  protectedCountText,
  recommendedFieldMasks,
  sameFieldMasks,
  setFieldMaskMode,
} from './masks';

interface FieldMaskModuleCardProps {
  orgId: string;
  module: FieldMaskModule;
  masks: FieldMaskSet;
  placeholder: string;
  /**
   * Expected trimmed and in lower case, because `fieldMatches` lowers only the texts it searches.
   * An empty string means that there is no search.
   */
  search: string;
  isDirty: boolean;
  isOpen: boolean;
  canEdit: boolean;
  error?: string;
  onToggle: () => void;
  onChange: (masks: FieldMaskSet) => void;
  /** Called when the person changes a single field. An earlier error no longer applies then. */
  onChangeField: (masks: FieldMaskSet) => void;
}

/**
 * Joins source and event, leaving out whichever has no text. An unknown source is dropped by
 * `hasText`, and an event without a label drops out because `eventName` then returns an empty
 * string.
 */
function about(module: FieldMaskModule): string {
  const source = `fm.source.${module.source}`;
  const event = eventName(module);
  return [hasText(source) && translate(source), event && translate('fm.event', { event })]
    .filter(Boolean)
    .join(' · ');
}

export function FieldMaskModuleCard(props: FieldMaskModuleCardProps) {
  const { orgId, module, masks, placeholder, search, isDirty, isOpen, canEdit, error } = props;
  const { onToggle, onChange, onChangeField } = props;
  const body = useId();
  // A path that is in both lists counts once.
  const count = fieldMaskCount(masks);
  // Besides the module's own fields, this holds paths that are masked now or were when the module
  // was loaded. A custom path from the loaded masks therefore keeps its row after it is set to
  // visible.
  const all = maskFieldRows(module, masks);
  const rows = search ? all.filter((row) => fieldMatches(module, row, search)) : all;
  // The tools and the path form act beyond the rows that a search leaves visible, so they are
  // offered only without one.
  const canSetAll = canEdit && !search;
  // Builds on the current masks and sets only the module's own fields. A field without a
  // recommendation becomes visible, and a custom path keeps its mode.
  const recommended = recommendedFieldMasks(module, masks);
  // Compares the mode of each path, not the lists. With `a` and `b` redacted, the order in which
  // they were set does not matter, and the button shows as done either way.
  const isRecommended = sameFieldMasks(masks, recommended);
  return (
    <Group look="card" divided={false}>
      <button
        type="button"
        className="mask-head"
        aria-expanded={isOpen}
        aria-controls={isOpen ? body : undefined}
        onClick={onToggle}
      >
        <ModuleIcon name={module.module_name} icon={module.icon} size={18} box={32} />
        <span className="mask-module">
          <span className="mask-label">
            {maskModuleName(module)}
            {!module.in_use && <StatusChip>{translate('fm.notConnected')}</StatusChip>}
          </span>
          <span className="mask-note">{about(module)}</span>
        </span>
        <span className="mask-state">
          {isDirty && <span className="mask-dot" role="img" aria-label={translate('fm.dirty')} />}
          {count > 0 && <Icon name="lock" size={14} />}
          {protectedCountText(count)}
          <Icon name="chevronDown" size={14} className="mask-chevron" />
        </span>
      </button>
      {isOpen && (
        <div id={body} className="mask-body">
          {error && <ErrorBanner lead={`${translate('fm.saveFailed')}:`}>{error}</ErrorBanner>}
          {!module.in_use && <Notice>{translate('fm.notConnectedHint')}</Notice>}
          {canSetAll && module.fields.length > 0 && (
            <div className="mask-tools">
              <Button
                size="sm"
                icon={isRecommended ? 'check' : 'sparkle'}
                disabled={isRecommended}
                onClick={() => onChange(recommended)}
              >
                {translate(isRecommended ? 'fm.recommendDone' : 'fm.recommend')}
              </Button>
              <Button size="sm" variant="ghost" disabled={count === 0} onClick={() => onChange(NO_MASKS)}>
                {translate('fm.reset')}
              </Button>
              <span className="mask-note">{translate('fm.recommendHint')}</span>
            </div>
          )}
          {rows.length > 0 ? (
            <ul className="mask-rows">
              {rows.map((row) => (
                <FieldMaskRow
                  key={row.path}
                  row={row}
                  mode={fieldMaskMode(masks, row.path)}
                  placeholder={placeholder}
                  canEdit={canEdit}
                  onMode={(mode) => onChangeField(setFieldMaskMode(masks, row.path, mode))}
                />
              ))}
            </ul>
          ) : (
            <p className="mask-note">{translate('fm.noFields')}</p>
          )}
          {canSetAll && (
            <AddCustomFieldPath
              taken={all.map(({ path }) => path)}
              onAdd={(path) => onChangeField(setFieldMaskMode(masks, path, 'pseudonymize'))}
            />
          )}
          {module.sample != null && (
            <FieldMaskPreview
              orgId={orgId}
              module={module}
              masks={masks}
              rows={all}
              placeholder={placeholder}
            />
          )}
        </div>
      )}
    </Group>
  );
}
