/*
 * Draws the foot of the list view for both modes. Manage mode only needs a button to finish,
 * because its changes are stored as they are made. Filter mode collects picks that take effect
 * when apply hands them over.
 */
import { Button } from 'bolm-ui/button';
import { translate } from '@/lib/texts/translate';
import type { LabelsModel } from './use-labels-dialog';

/**
 * No picks give the text for none, a single pick is named, and three picks give the text with n =
 * 3.
 */
function showText(picks: string[]): string {
  const [label] = picks;
  if (label === undefined) return translate('labels.show0');
  return picks.length === 1
    ? translate('labels.show1', { label })
    : translate('labels.showN', { n: picks.length });
}

export function LabelsFoot({ dialog }: { dialog: LabelsModel }) {
  const { mode, picks } = dialog;
  if (mode === 'manage') {
    return (
      <>
        <span className="lab-foot-note">{translate('art.l.manageFoot')}</span>
        <Button variant="primary" onClick={dialog.close}>
          {translate('labels.done')}
        </Button>
      </>
    );
  }
  return (
    <>
      {picks.length > 0 && (
        <span className="lab-foot-note">
          {translate('labels.picked', { n: picks.length })}
          {' · '}
          <button type="button" className="ar-inline" onClick={dialog.clearPicks}>
            {translate('art.l.pickedClear')}
          </button>
        </span>
      )}
      <Button variant="ghost" onClick={dialog.close}>
        {translate('labels.cancel')}
      </Button>
      <Button variant="primary" className="lab-show" onClick={dialog.apply}>
        <span>{showText(picks)}</span>
      </Button>
    </>
  );
}
