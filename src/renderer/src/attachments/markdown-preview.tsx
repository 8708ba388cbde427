/*
 * Shows a Markdown file in a dialog, either rendered or as source text. The open dialog holds the
 * mode, which the switch in its footer changes and the body reads. The body splits the text into
 * front matter and content once, and both modes build on that split.
 */
import { Dialog } from 'bolm-ui/dialog';
import { Segmented } from 'bolm-ui/segmented';
import { type ReactNode, useMemo, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { type TextKey, translate } from '@/lib/texts/translate';
import { clampMarkdown } from '@/rich-text/clamp';
import { PlainCodeBlock } from '@/rich-text/code-block';
import { parseFrontmatter } from '@/rich-text/front-matter';
import { Markdown } from '@/rich-text/markdown';
import type { PreviewedText } from './text-preview-dialog';
import './attachments.css';

type MarkdownMode = 'view' | 'source';

/** Empty, so that no `@name` in a file is rendered as a mention. */
export const NO_MENTION_AGENTS: ReadonlyMap<string, Agent> = new Map();

const FrontmatterRow = ({ k, v }: { k: string; v: string }) => (
  <div>
    <dt>{k}</dt>
    <dd>{v}</dd>
  </div>
);

const Note = ({ text }: { text: TextKey }) => <p className="file-note">{translate(text)}</p>;

interface MarkdownPreviewBodyProps {
  text: string;
  /** Whether the text is only the beginning of a longer file. */
  cut: boolean;
  mode: MarkdownMode;
}

/**
 * Gets the front matter as everything in `text` before `body`, so `body` must be the unchanged end
 * of `text`. With 120 characters of text and a body of 100, the head is the first 20. An empty
 * head gets no block.
 */
function Source({ text, body, cut }: { text: string; body: string; cut: boolean }) {
  const head = text.slice(0, text.length - body.length);
  return (
    <>
      {head && <PlainCodeBlock language="yaml" code={head.trimEnd()} />}
      <PlainCodeBlock language="markdown" code={body} />
      {cut && <Note text="attach.truncated" />}
    </>
  );
}

function MarkdownPreviewBody({ text, cut, mode }: MarkdownPreviewBodyProps) {
  // Removes a leading byte order mark, so that the parser sees the first real character. `Source`
  // must get this same string, because it compares the lengths of text and body.
  const source = text.replace(/^\uFEFF/, '');
  const { frontmatter, body } = useMemo(() => parseFrontmatter(source), [source]);
  // Limits just the rendered view. The source mode shows the full body.
  const shown = useMemo(() => clampMarkdown(body), [body]);
  // Shows at most one note about missing text: if the rendering was shortened, that note replaces
  // the one about a cut file, even when both apply.
  const view = () => (
    <>
      {frontmatter && (
        <section className="md-facts" aria-label={translate('mdp.frontmatter')}>
          <dl>
            {frontmatter.rows.map(([k, v], i) => (
              <FrontmatterRow key={i} k={k} v={v} />
            ))}
          </dl>
          {frontmatter.more && <Note text="mdp.frontmatterMore" />}
        </section>
      )}
      {body.trim() ? (
        <Markdown doc text={shown.text} agentsBySlug={NO_MENTION_AGENTS} />
      ) : (
        <Note text="mdp.empty" />
      )}
      {shown.truncated ? <Note text="mdp.renderCut" /> : cut && <Note text="attach.truncated" />}
    </>
  );
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard users must be able to scroll a long text
    <div className="md-preview" tabIndex={0}>
      {mode === 'source' ? <Source text={source} body={body} cut={cut} /> : view()}
    </div>
  );
}

interface MarkdownModeSwitchProps {
  mode: MarkdownMode;
  onChange: (mode: MarkdownMode) => void;
}

const MarkdownModeSwitch = ({ mode, onChange }: MarkdownModeSwitchProps) => (
  <Segmented
    size="sm"
    label={translate('mdp.mode')}
    value={mode}
    onChange={onChange}
    options={[
      { value: 'view', label: translate('mdp.view') },
      { value: 'source', label: translate('mdp.source') },
    ]}
  />
);

interface MarkdownPreviewDialogProps {
  /** Null while the dialog is closed. */
  file: PreviewedText | null;
  footer?: ReactNode;
  onClose: () => void;
}

/**
 * Closing unmounts `OpenPreview` and discards its mode, so the next file opened after that starts
 * in the rendered view again.
 */
export const MarkdownPreviewDialog = ({ file, ...rest }: MarkdownPreviewDialogProps) =>
  file && <OpenPreview {...rest} file={file} />;

function OpenPreview({ file, footer, onClose }: MarkdownPreviewDialogProps & { file: PreviewedText }) {
  const [mode, setMode] = useState<MarkdownMode>('view');
  return (
    <Dialog
      title={file.name}
      size="xl"
      quietFocus
      footerStart={<MarkdownModeSwitch mode={mode} onChange={setMode} />}
      footer={footer}
      onClose={onClose}
    >
      <MarkdownPreviewBody text={file.text} cut={file.truncated} mode={mode} />
    </Dialog>
  );
}
