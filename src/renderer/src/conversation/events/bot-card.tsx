import { Dialog } from 'bolm-ui/dialog';
import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useState } from 'react';
import { onOpenAgentEditor } from '../open-agent-editor';

interface BotCardProps {
  line: ReactNode;
  /** The title of the dialog. */
  title: string;
  meta?: string;
  body?: ReactNode;
  footer?: ReactNode;
  /** Shown below the line in the conversation. */
  inline?: ReactNode;
}

/** Shows one line, which opens a dialog with the whole content. */
export function BotCard({ line, title, meta, body, footer, inline }: BotCardProps) {
  const [open, setOpen] = useState(false);
  // The agent's editor opens next to the conversation, and the dialog would cover it.
  useEffect(() => (open ? onOpenAgentEditor(() => setOpen(false)) : undefined), [open]);
  const onClick = (event: MouseEvent) => {
    const inner = (event.target as Element).closest('a, button');
    if (!inner || inner === event.currentTarget) setOpen(true);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    setOpen(true);
  };
  return (
    <div className="bot-card">
      {/* biome-ignore lint/a11y/useSemanticElements: the line may contain links, which a button element must not */}
      <div className="bot-card-line" role="button" tabIndex={0} onClick={onClick} onKeyDown={onKeyDown}>
        {line}
      </div>
      {inline}
      {open && (
        <Dialog title={title} description={meta} footer={footer} onClose={() => setOpen(false)} quietFocus>
          <div className="bot-card-full">
            <div>{line}</div>
            {body}
          </div>
        </Dialog>
      )}
    </div>
  );
}
