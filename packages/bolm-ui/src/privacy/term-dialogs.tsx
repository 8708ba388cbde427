/*
 * Provides the dialogs that stop replacing a term, always replace it, or report that it was
 * missed. They share `Frame`, which shows the term, within its sentence if possible, above the
 * individual controls. Each dialog keeps the person's choice in local state, a checkbox or a type,
 * and hands it to `onConfirm` on submit. None of them closes itself: the parent sets `open` and
 * `busy` and reacts to the callbacks.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../button';
import { Checkbox } from '../checkbox';
import { Dialog } from '../dialog';
import { Select, type SelectOption } from '../select';

interface TermDialogLabels {
  notPiiTitle: string;
  notPiiText: string;
  notPiiConfirm: string;
  share: string;
  /**
   * Says that the whole message is sent, since the dialog itself quotes no more than a sentence.
   */
  shareSub: string;
  addTitle: string;
  addText: string;
  addConfirm: string;
  missedTitle: string;
  missedText: string;
  missedConfirm: string;
  type: string;
  cancel: string;
}

export const termDialogLabels: Record<'de' | 'en', TermDialogLabels> = {
  de: {
    notPiiTitle: 'Nicht mehr ersetzen?',
    notPiiText: 'KI-Dienste lesen diesen Text dann im Klartext, in allen Nachrichten der Organisation.',
    notPiiConfirm: 'Nicht mehr ersetzen',
    share: 'Beispiel teilen',
    shareSub: 'Die ganze Nachricht geht an Zavi und hilft, die Erkennung zu verbessern.',
    addTitle: 'Immer ersetzen?',
    addText: 'KI-Dienste lesen stattdessen einen Platzhalter, in allen Nachrichten der Organisation.',
    addConfirm: 'Immer ersetzen',
    missedTitle: 'Das wurde übersehen',
    missedText: 'Die ganze Nachricht geht an Zavi und hilft, so etwas künftig zu erkennen.',
    missedConfirm: 'Melden',
    type: 'Was ist das?',
    cancel: 'Abbrechen',
  },
  en: {
    notPiiTitle: 'Stop replacing this?',
    notPiiText: 'AI services will then read it in plain text, in all messages of the organization.',
    notPiiConfirm: 'Stop replacing',
    share: 'Share this example',
    shareSub: 'The whole message goes to Zavi and helps improve detection.',
    addTitle: 'Always replace this?',
    addText: 'AI services will read a placeholder instead, in all messages of the organization.',
    addConfirm: 'Always replace',
    missedTitle: 'This was missed',
    missedText: 'The whole message goes to Zavi and helps detect this in future.',
    missedConfirm: 'Report',
    type: 'What is it?',
    cancel: 'Cancel',
  },
};

interface FrameProps {
  open: boolean;
  term: string;
  /**
   * While true, neither the cancel button nor closing the dialog calls `onCancel`.
   */
  busy?: boolean;
  labels: TermDialogLabels;
  onCancel: () => void;
}

interface BodyProps extends FrameProps {
  title: string;
  text: string;
  confirm: string;
  onSubmit: () => void;
  sentence?: string;
  children?: ReactNode;
}

function Frame(props: BodyProps) {
  const { open, term, busy, labels, onCancel, title, text, confirm, onSubmit, sentence, children } = props;
  // The search is exact, so a term with other spaces or letter case isn't found. -1 stands for
  // that and for a missing sentence, and the term is then shown alone. For "Jo" in "Ask Jo.", `at`
  // is 4, and the quote is put together from "Ask ", the marked "Jo" and ".". Only the first
  // occurrence is marked.
  const at = sentence?.indexOf(term) ?? -1;
  return (
    <Dialog
      open={open}
      size="sm"
      title={title}
      description={text}
      onClose={() => busy || onCancel()}
      footer={
        <>
          <Button disabled={busy} onClick={onCancel}>
            {labels.cancel}
          </Button>
          <Button variant="primary" loading={busy} onClick={onSubmit}>
            {confirm}
          </Button>
        </>
      }
    >
      <div className="bw-term">
        <p className="bw-term-quote">
          {sentence && at >= 0 ? (
            <>
              {sentence.slice(0, at)}
              <mark>{term}</mark>
              {sentence.slice(at + term.length)}
            </>
          ) : (
            <mark>{term}</mark>
          )}
        </p>
        {children}
      </div>
    </Dialog>
  );
}

interface NotPiiDialogProps extends FrameProps {
  sentence?: string;
  shareAvailable?: boolean;
  /**
   * `share` is false unless the person has ticked the box.
   */
  onConfirm: (share: boolean) => void;
}

export function NotPiiDialog({ onConfirm, shareAvailable, ...frame }: NotPiiDialogProps) {
  // Starts unticked, so that sharing a message takes a deliberate choice. Setting `open` to false
  // doesn't reset it as long as the component stays mounted.
  const [share, setShare] = useState(false);
  const { labels } = frame;
  return (
    <Frame
      {...frame}
      title={labels.notPiiTitle}
      text={labels.notPiiText}
      confirm={labels.notPiiConfirm}
      onSubmit={() => onConfirm(share)}
    >
      {shareAvailable && (
        <Checkbox checked={share} onChange={setShare} sub={labels.shareSub}>
          {labels.share}
        </Checkbox>
      )}
    </Frame>
  );
}

interface TypedTermDialogProps extends FrameProps {
  /** The kinds of personal details to choose from. The first one is preselected. */
  types: readonly SelectOption<string>[];
  sentence?: string;
  /**
   * Receives the `value` of the chosen option, not its label.
   */
  onConfirm: (type: string) => void;
}

function TypedTermDialog(props: TypedTermDialogProps & Pick<BodyProps, 'title' | 'text' | 'confirm'>) {
  const { types, onConfirm, ...frame } = props;
  // `types` is read only on the first render, so a list that changes later doesn't change the
  // selection. If the list is empty at first, nothing is preselected.
  const [type, setType] = useState(types[0]?.value ?? '');
  return (
    <Frame {...frame} onSubmit={() => onConfirm(type)}>
      <Select label={frame.labels.type} value={type} onChange={setType} options={types} />
    </Frame>
  );
}

/**
 * Differs from `MissedTermDialog` only in its wording. What happens to the term is up to the
 * parent's `onConfirm`.
 */
export const AddTermDialog = (props: TypedTermDialogProps) => (
  <TypedTermDialog
    {...props}
    title={props.labels.addTitle}
    text={props.labels.addText}
    confirm={props.labels.addConfirm}
  />
);

export const MissedTermDialog = (props: TypedTermDialogProps) => (
  <TypedTermDialog
    {...props}
    title={props.labels.missedTitle}
    text={props.labels.missedText}
    confirm={props.labels.missedConfirm}
  />
);
