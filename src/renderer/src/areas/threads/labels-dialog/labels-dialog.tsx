/*
 * Shows one dialog whose head, body and foot read the same model from useLabelsDialog and change
 * it through the model's functions. While a merge is being prepared, the merge body and foot take
 * the place of the list view. The question before a delete lies over this dialog as a second one,
 * and an error of a change appears below the body.
 */
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { AreaDialog } from '@/ui/area/area-dialog';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { typesetText } from '@/ui/typeset-text';
import { labelWeight, threadCountText } from '../label-stats';
import { LabelsBody } from './labels-body';
import { LabelsFoot } from './labels-foot';
import { LabelsHead } from './labels-head';
import { MergeBody, MergeFoot } from './merge-view';
import { type LabelsDialogProps, type LabelsModel, sameLabel, useLabelsDialog } from './use-labels-dialog';
import './labels-dialog.css';

function DeleteQuestion({ label, dialog }: { label: string; dialog: LabelsModel }) {
  // Searches the listed hits, so a label that is no longer among them is shown with 0 threads.
  const info = dialog.hits.find((each) => sameLabel(each.label, label));
  const threads = threadCountText(info ? labelWeight(info) : 0);
  return (
    <ConfirmDialog
      mark="tag"
      title={translate('labels.deleteTitle', { label })}
      confirm={translate('labels.deleteConfirm')}
      onConfirm={dialog.remove}
      onClose={dialog.cancelDelete}
    >
      {typesetText(translate('labels.deleteText', { threads }))}
    </ConfirmDialog>
  );
}

/** Lets the person choose labels to filter by, and rename, merge or delete labels. */
export function LabelsDialog(props: LabelsDialogProps) {
  const dialog = useLabelsDialog(props);
  const { merging, deleting, error } = dialog;
  // Null outside a merge, which lets the dialog's label fall back to the general title. During a
  // merge both ways of leaving go one step back; otherwise onClose closes at once, while onDismiss
  // still cancels a rename or a search first.
  const mergeTitle = merging && translate('art.l.mergeTitle', { label: merging.source });
  return (
    <>
      {/* One dialog for both views, so that neither it nor the focus flickers when they change. */}
      <AreaDialog
        label={mergeTitle ?? translate('labels.title')}
        title={mergeTitle}
        head={!merging && <LabelsHead dialog={dialog} />}
        foot={merging ? <MergeFoot merging={merging} dialog={dialog} /> : <LabelsFoot dialog={dialog} />}
        className="lab-dialog"
        covered={deleting !== null}
        onClose={merging ? dialog.stepBack : dialog.close}
        onDismiss={dialog.stepBack}
      >
        {merging ? <MergeBody merging={merging} dialog={dialog} /> : <LabelsBody dialog={dialog} />}
        {error !== null && (
          <p className="lab-error" role="alert">
            <Icon name="alert" size={14} />
            {translate('labels.actionFailed')}: {errorText(error)}
          </p>
        )}
        {dialog.toast}
      </AreaDialog>
      {deleting !== null && <DeleteQuestion label={deleting} dialog={dialog} />}
    </>
  );
}
