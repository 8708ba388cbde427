/*
 * Draws the title with the number of loaded labels and, if labels may be edited, the switch
 * between both modes. The number is missing until the first load succeeds, because labels is null
 * until then; an empty list shows 0.
 */
import { translate } from '@/lib/texts/translate';
import { canEditLabels } from '@/store/inbox/labels';
import { SegmentedControl } from '@/ui/segmented-control';
import type { LabelsModel } from './use-labels-dialog';

export const LabelsHead = ({ dialog }: { dialog: LabelsModel }) => (
  <>
    <h3>
      {translate('labels.title')}
      {dialog.labels && <span className="ar-count">{dialog.labels.length}</span>}
    </h3>
    {canEditLabels() && (
      <SegmentedControl
        size="sm"
        label={translate('labels.mode')}
        value={dialog.mode}
        onChange={dialog.setMode}
        options={[
          { value: 'filter', label: translate('labels.mode.filter') },
          { value: 'manage', label: translate('labels.mode.manage') },
        ]}
      />
    )}
  </>
);
