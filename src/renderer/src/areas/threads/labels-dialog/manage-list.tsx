/*
 * Lists the labels in manage mode, each as a row with tools or, while it is being renamed, as a
 * row with a text field. The rows keep no shared state of their own: they start a rename, merge or
 * delete in the model, whose state then decides what is drawn. The typed name stays in the rename
 * row until Enter or the save button passes it to the model.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useLayoutEffect, useRef, useState } from 'react';
import type { LabelInfo } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { labelUsageText } from '../label-stats';
import { type LabelsModel, sameLabel } from './use-labels-dialog';

/**
 * Equal to the length to which topicLabel cuts a message's label: its test expects 'a b ' plus 24
 * letters, which makes 28. The field's maxLength limits typing but doesn't shorten a longer label
 * that is already there.
 */
const LONGEST_LABEL = 28;

function RenameRow({ label, dialog }: { label: string; dialog: LabelsModel }) {
  // Takes the label only when the row appears. Cancelling removes the row, so the next rename
  // starts from the stored name again.
  const [text, setText] = useState(label);
  const field = useRef<HTMLInputElement>(null);
  // Only on mount: later renders must not take the focus from another element.
  useLayoutEffect(() => field.current?.focus(), []);
  return (
    <li className="lab-row lab-rename">
      <Icon name="tag" size={14} />
      <div className="bw-input-wrap" data-size="sm">
        <input
          ref={field}
          className="bw-input"
          value={text}
          maxLength={LONGEST_LABEL}
          aria-label={translate('labels.renameTo', { label })}
          onFocus={(event) => event.target.select()}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={(event) => {
            // Works even while the save button is disabled: a blank name ends the rename without a
            // change, and act ignores a second change while one is running.
            if (event.key === 'Enter') void dialog.rename(text);
          }}
        />
      </div>
      <Button size="sm" disabled={dialog.busy} onClick={dialog.stopRenaming}>
        {translate('labels.renameCancel')}
      </Button>
      <Button
        size="sm"
        variant="primary"
        loading={dialog.busy}
        disabled={!text.trim()}
        onClick={() => void dialog.rename(text)}
      >
        {translate('labels.renameSave')}
      </Button>
    </li>
  );
}

interface LabelRowProps {
  info: LabelInfo;
  /**
   * Made from the list's id and the row's position, so the third row ends in '-2' whatever label
   * it shows.
   */
  id: string;
  active: boolean;
  dialog: LabelsModel;
}

/**
 * A merge is only offered if there are at least two labels, because the merge view leaves out the
 * source and would have nothing to choose from.
 */
function LabelRow({ info, id, active, dialog }: LabelRowProps) {
  const { label } = info;
  const { busy } = dialog;
  const rename = () => dialog.startRenaming(label);
  return (
    <li
      id={id}
      className="lab-row"
      data-active={active || undefined}
      onPointerMove={() => dialog.setMarking(false)}
      onDoubleClick={rename}
    >
      <Icon name="tag" size={14} />
      <span className="lab-name">{label}</span>
      <small>{labelUsageText(info)}</small>
      <span className="lab-tools">
        <AreaIconButton sm icon="edit" label={translate('labels.rename')} disabled={busy} onClick={rename} />
        <Menu
          align="end"
          takeFocus={dialog.focusField}
          trigger={<AreaIconButton sm icon="more" label={translate('labels.more')} disabled={busy} />}
        >
          <MenuItem icon="edit" onSelect={rename}>
            {translate('labels.rename')}
          </MenuItem>
          {(dialog.labels?.length ?? 0) > 1 && (
            <MenuItem icon="merge" onSelect={() => dialog.startMerging(label)}>
              {translate('art.l.mergeWith')}
            </MenuItem>
          )}
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={() => dialog.askDelete(label)}>
            {translate('art.l.deleteDots')}
          </MenuItem>
        </Menu>
      </span>
    </li>
  );
}

/**
 * The heading counts the hits, so its number follows the search. While renaming is null no row
 * becomes a field, since sameLabel never equates a string with null.
 */
export const ManageList = ({ dialog, id }: { dialog: LabelsModel; id: string }) => (
  <>
    <AreaSectionHead n={dialog.hits.length}>{translate('labels.all')}</AreaSectionHead>
    <ul id={id} className="lab-list">
      {dialog.hits.map((info, i) =>
        sameLabel(info.label, dialog.renaming) ? (
          <RenameRow key={info.label} label={info.label} dialog={dialog} />
        ) : (
          <LabelRow
            key={info.label}
            info={info}
            id={`${id}-${i}`}
            active={dialog.marking && i === dialog.active}
            dialog={dialog}
          />
        ),
      )}
    </ul>
  </>
);
