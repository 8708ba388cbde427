/*
 * Shows a privacy notice and, unless it is opened only for reading, asks the person to accept it.
 * The caller loads the notice, renders its text and carries out the acceptance; the dialog only
 * reports the choice. Its body follows from the props: skeletons while there is neither notice nor
 * error, then the text, the error, or both.
 */
import type { ReactNode } from 'react';
import { Button } from '../button';
import { ConsentButton } from '../consent-button';
import { Dialog } from '../dialog';
import type { KitLanguage } from '../language';
import { Notice } from '../notice';
import { Skeleton } from '../skeleton';
import { Spinner } from '../spinner';
import type { PrivacyNotice } from './notice';
import type { NoticeLabels } from './notice-labels';

/** The action that follows once the person accepts. `view` only shows the notice. */
export type NoticeMode = 'connect' | 'activate' | 'confirm' | 'view';

interface PrivacyNoticeDialogProps {
  module: string;
  /** Null while it loads. */
  notice: PrivacyNotice | null;
  mode: NoticeMode;
  /** The organisation for which the person accepts, or null if only for themselves. */
  org: string | null;
  /**
   * Shown above the notice if both are present. Without a notice it takes the place of the
   * skeletons, and accepting stays disabled.
   */
  error: string | null;
  /**
   * Disables cancelling and makes the dialog not dismissible, so that it stays open while the
   * acceptance is being processed.
   */
  busy: boolean;
  labels: NoticeLabels;
  language: KitLanguage;
  renderText: (markdown: string) => ReactNode;
  onAccept: () => void;
  onCancel: () => void;
}

/**
 * `confirm` and `view` both fall through to the general label, but in `view` the button isn't
 * rendered.
 */
const acceptLabel = (mode: NoticeMode, labels: NoticeLabels) =>
  mode === 'connect' ? labels.acceptConnect : mode === 'activate' ? labels.acceptActivate : labels.accept;

export function PrivacyNoticeDialog(props: PrivacyNoticeDialogProps) {
  const { module, notice, mode, org, error, busy, labels, language, renderText, onAccept, onCancel } = props;
  const reads = mode === 'view';
  // Null without a notice and NaN for a date that can't be parsed. Both are falsy, so the line
  // with the date is left out instead of showing an invalid one.
  const published = notice && Date.parse(notice.publishedAt);
  return (
    <Dialog
      size="lg"
      quietFocus
      dismissible={!busy}
      title={labels.title(module)}
      description={org ? labels.introOrg(org) : labels.introUser}
      onClose={onCancel}
      footer={
        <>
          <Button variant={reads ? 'primary' : 'ghost'} disabled={busy} onClick={onCancel}>
            {reads ? labels.close : labels.cancel}
          </Button>
          {!reads && (
            <ConsentButton
              about={notice?.hash}
              variant="primary"
              loading={busy}
              disabled={!notice}
              onClick={onAccept}
            >
              {acceptLabel(mode, labels)}
            </ConsentButton>
          )}
        </>
      }
    >
      <div className="bw-legal">
        {error && (
          <Notice tone="error" role="alert">
            {error}
          </Notice>
        )}
        {notice && renderText(notice.text)}
        {published ? (
          <p className="bw-hint">
            {labels.published} {new Date(published).toLocaleDateString(language === 'de' ? 'de-DE' : 'en-GB')}
          </p>
        ) : null}
        {!notice && !error && (
          <div className="bw-legal-wait">
            <Spinner className="bw-sr" />
            <Skeleton h={16} w="40%" />
            <Skeleton h={72} />
            <Skeleton h={72} />
          </div>
        )}
      </div>
    </Dialog>
  );
}

/**
 * The full stop after the first label is added here, so that label must come without one.
 */
export const MissingNoticeNote = ({ labels }: { labels: NoticeLabels }) => (
  <Notice tone="warn" icon="lock">
    <strong>{labels.missing}.</strong> {labels.missingText}
  </Notice>
);
