/*
 * Loads the text of a Markdown attachment and shows its beginning, with a dialog for the whole.
 * The hook and the component are separate, so the caller can show something else as long as the
 * text is null.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { MarkdownPreviewDialog, NO_MENTION_AGENTS } from '@/attachments/markdown-preview';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { clampMarkdown } from '@/rich-text/clamp';
import { Markdown } from '@/rich-text/markdown';
import { loadMarkdownPreview } from '@/store/sending/attachments';
import { useLoad } from '@/ui/use-load';

/**
 * Limits only the part in the panel; the dialog gets the full loaded content.
 */
const SHOWN_LENGTH = 6000;

interface MarkdownText {
  text: string;
  truncated: boolean;
}

/** Loads the text of a Markdown file. It isn't reset for another file, as each file has its own panel component. */
export function useMarkdownText({ source, id, name, mime, url }: Partial<FileItem>): MarkdownText | null {
  const [loaded, setLoaded] = useState<MarkdownText | null>(null);
  useLoad(url, async (isLatest) => {
    // If anything needed is missing, the result stays null. This lets a caller without a file pass
    // an empty object and still call the hook on every render.
    if (source !== 'attachment' || !id || !name || !url) return;
    const text = await loadMarkdownPreview({ id, name, mime: mime ?? undefined, url });
    if (isLatest()) setLoaded(text);
  });
  return loaded;
}

interface FileMarkdownProps {
  name: string;
  content: MarkdownText;
  onSave?: () => void;
}

/** Shows the beginning of a text; a click opens all of it. */
export function FileMarkdown({ name, content, onSave }: FileMarkdownProps) {
  const [open, setOpen] = useState(false);
  // The rendered text is inert, so links in it take neither clicks nor focus, and the button is
  // the one control. The dialog gets null as its file while it is closed.
  return (
    <>
      <div className="file-markdown">
        <div inert>
          <Markdown
            doc
            text={clampMarkdown(content.text, SHOWN_LENGTH).text}
            agentsBySlug={NO_MENTION_AGENTS}
          />
        </div>
        <button
          type="button"
          aria-label={translate('mdp.open')}
          title={translate('mdp.open')}
          onClick={() => setOpen(true)}
        />
      </div>
      <MarkdownPreviewDialog
        file={open ? { name, ...content } : null}
        onClose={() => setOpen(false)}
        footer={
          onSave && (
            <Button variant="ghost" icon="download" onClick={onSave}>
              {translate('files.download')}
            </Button>
          )
        }
      />
    </>
  );
}
