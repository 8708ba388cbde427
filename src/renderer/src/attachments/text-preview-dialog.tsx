import { Dialog } from 'bolm-ui/dialog';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';

export interface PreviewedText {
  name: string;
  text: string;
  /** Whether the text is only the beginning of a longer file. */
  truncated: boolean;
}

interface TextPreviewDialogProps {
  file: PreviewedText;
  footer: ReactNode;
  onClose: () => void;
}

export function TextPreviewDialog({ file, footer, onClose }: TextPreviewDialogProps) {
  return (
    <Dialog title={file.name} size="xl" quietFocus footer={footer} onClose={onClose}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard users must be able to scroll long lines */}
      <pre className="text-preview bw-scroll" tabIndex={0}>
        {file.text}
      </pre>
      {file.truncated && <p className="file-note">{translate('attach.truncated')}</p>}
    </Dialog>
  );
}
