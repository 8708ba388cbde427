/*
 * Renders the two download controls for an attachment, one with visible text and one with just an
 * icon. Both hand the file to `saveWithToast` and drop its promise, because toasts report the
 * outcome.
 */
import { Button } from 'bolm-ui/button';
import { IconButton } from 'bolm-ui/icon-button';
import type { Attachment } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { saveWithToast } from './file-actions';

export const DownloadButton = ({ file }: { file: Attachment }) => (
  <Button icon="download" onClick={() => void saveWithToast(file)}>
    {translate('attach.download')}
  </Button>
);

export const DownloadIcon = ({ file, tipSide }: { file: Attachment; tipSide?: 'bottom' }) => (
  <IconButton
    icon="download"
    label={translate('attach.download')}
    tipSide={tipSide}
    onClick={() => void saveWithToast(file)}
  />
);
