/*
 * Maps the elements of a parsed text to React components. Links take the most work: MarkdownLink
 * reads the view's handlers from MarkdownContext, has the address checked by `./links`, and shows
 * the real host where the link's words name another one. Code blocks and links both use
 * writtenText to get plain text back from rendered children.
 */
import { Icon } from 'bolm-ui/icon';
import { TableTool } from 'bolm-ui/tools/table-tool';
import type { Components } from 'hast-util-to-jsx-runtime';
import { isValidElement, type MouseEvent, type ReactNode, use } from 'react';
import { translate } from '@/lib/texts/translate';
import { tableLabels } from '@/ui/tool-labels';
import { CodeBlock } from './code-block';
import { hiddenHost, isAbsoluteHref, linkHost, normalizeHref } from './links';
import { MarkdownContext } from './markdown-context';
import { MarkedSpan } from './marked-span';

/** Returns the text within rendered children, without the text that components add. */
function writtenText(children: ReactNode): string {
  // Elements are entered through their `children` prop and not rendered. Numbers, booleans and
  // null count as empty text.
  if (typeof children === 'string') return children;
  if (Array.isArray(children)) return children.map(writtenText).join('');
  return isValidElement<{ children?: ReactNode }>(children) ? writtenText(children.props.children) : '';
}

interface LinkProps {
  href?: string;
  children?: ReactNode;
  'data-source'?: string;
}

function MarkdownLink({ href = '', children, 'data-source': source }: LinkProps) {
  const { doc, onLink } = use(MarkdownContext);
  // This comes before normalizeHref, which would turn `example.com/a` into a web address, although
  // within a document it is a relative path.
  if (doc && !isAbsoluteHref(href)) {
    return (
      <span className="md-rel" title={href ? translate('mdp.relLink', { path: href }) : undefined}>
        {children}
      </span>
    );
  }
  const accepted = normalizeHref(href);
  if (!accepted) return <span>{children}</span>;
  const open = (event: MouseEvent) => {
    event.preventDefault();
    onLink(accepted);
  };
  // A middle click raises `auxclick` instead of `click`. The right button raises it too and must
  // keep its context menu, hence the check for button 1.
  const middle = (event: MouseEvent) => {
    if (event.button === 1) open(event);
  };
  const link = { href: accepted, title: accepted, onClick: open, onAuxClick: middle };
  const text = writtenText(children);
  const hidden = hiddenHost(text, accepted);
  if (source === undefined) {
    return (
      <a className="rt-link" {...link}>
        {children}
        {hidden && <bdi> ({hidden})</bdi>}
      </a>
    );
  }
  // A source keeps its words only if they are neither blank, nor an address, nor misleading.
  // `Report` stays, while `bank.com login` pointing to evil.org is shown as `evil.org`.
  const named = text.trim() !== '' && !hidden && !normalizeHref(text);
  return (
    <a className="md-src" {...link}>
      <span>{named ? children : linkHost(accepted)}</span>
    </a>
  );
}

function TaskBox({ type, checked }: { type?: string; checked?: boolean }) {
  if (type !== 'checkbox') return null;
  const box = checked ? '☑' : '☐';
  return (
    <span
      className="md-task"
      role="img"
      aria-label={box}
      data-written={box}
      data-checked={checked || undefined}
    >
      {checked ? <Icon name="check" size={11} /> : null}
    </span>
  );
}

/** Components for the elements of a text. All other elements are rendered as ordinary HTML. */
export const markdownComponents: Components = {
  a: MarkdownLink as Components['a'],
  span: MarkedSpan as Components['span'],
  // The block's class contains the language, and its only child is the code as text.
  pre: ({ className, children }) => (
    <CodeBlock language={className?.replace('language-', '')} code={writtenText(children)} />
  ),
  code: ({ className, children }) => <code className={className ? undefined : 'bw-code'}>{children}</code>,
  table: ({ children }) => (
    <TableTool className="md-table" labels={tableLabels()}>
      <table>{children}</table>
    </TableTool>
  ),
  input: TaskBox as Components['input'],
  // An `img` element would load its address as soon as it is shown.
  img: () => null,
};
