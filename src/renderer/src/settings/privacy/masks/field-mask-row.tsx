/*
 * Renders one field of a module, with its example value as the current mode would change it and a
 * control for choosing the mode. The row keeps no state: a choice goes to `onMode`, and the new
 * mode comes back as a prop. Without the right to edit, a chip that names the mode replaces the
 * control.
 */
import { StatusChip } from 'bolm-ui/badge';
import { IconButton } from 'bolm-ui/icon-button';
import { Tooltip } from 'bolm-ui/tooltip';
import type { FieldMaskMode, MaskField } from '@/lib/records/field-masks';
import { translate } from '@/lib/texts/translate';
import { SegmentedControl } from '@/ui/segmented-control';
import { FIELD_MASK_MODES, fieldLabel } from './masks';

/**
 * The mode is part of the text key, so a new mode needs its own `fm.mode.` text.
 */
export const ModeChip = ({ mode }: { mode: FieldMaskMode }) => (
  <StatusChip tone={mode === 'visible' ? 'neutral' : mode === 'redact' ? 'warn' : 'accent'}>
    {translate(`fm.mode.${mode}`)}
  </StatusChip>
);

/**
 * The row receives no real pseudonym, so all pseudonymized examples show this same text.
 */
const ANY_CODE = 'PSN_······';

interface FieldMaskRowProps {
  row: MaskField;
  mode: FieldMaskMode;
  /** The text that replaces a redacted value in an event. */
  placeholder: string;
  canEdit: boolean;
  /**
   * Removing a custom path also calls this, with `visible`, which takes the path out of both
   * lists. Its row then disappears unless the path was in the masks that were loaded.
   */
  onMode: (mode: FieldMaskMode) => void;
}

export function FieldMaskRow({ row, mode, placeholder, canEdit, onMode }: FieldMaskRowProps) {
  // Without an example, the row shows the path itself in every mode.
  const { path, example, custom, discovered } = row;
  const field = fieldLabel(row);
  return (
    <li className="mask-row">
      <div className="mask-field">
        <span className="mask-label">
          {field}
          {custom && <StatusChip>{translate('fm.custom')}</StatusChip>}
          {discovered && <StatusChip>{translate('fm.discovered')}</StatusChip>}
        </span>
        <Tooltip label={path} align="start">
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard focus opens the tooltip */}
          <span className="mask-example" tabIndex={0}>
            {example ? (
              mode === 'visible' ? (
                example
              ) : (
                <>
                  <s>{example}</s> → <code>{mode === 'redact' ? placeholder : ANY_CODE}</code>
                </>
              )
            ) : (
              <code>{path}</code>
            )}
          </span>
        </Tooltip>
      </div>
      {canEdit ? (
        <SegmentedControl
          size="sm"
          label={translate('fm.modeLabel', { field })}
          value={mode}
          onChange={onMode}
          options={FIELD_MASK_MODES.map((value) => ({ value, label: translate(`fm.mode.${value}`) }))}
        />
      ) : (
        <ModeChip mode={mode} />
      )}
      {canEdit && (
        <span className="mask-remove">
          {custom && (
            <IconButton
              size="sm"
              icon="x"
              label={translate('fm.removeCustom', { field })}
              onClick={() => onMode('visible')}
            />
          )}
        </span>
      )}
    </li>
  );
}
