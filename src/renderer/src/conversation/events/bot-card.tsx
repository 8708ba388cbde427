import { Dialog } from 'bolm-ui/dialog';
import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useState } from 'react';
import { onOpenAgentEditor } from '../open-agent-editor';

interface BotCardProps {
  line: ReactNode;
  /** Of the full view. */
  title: string;
  meta?: string;
  body?: ReactNode;
  footer?: ReactNode;
  /** Stands under the line in the conversation. */
  inline?: ReactNode;
}

/** One line that opens its whole content. */
export function BotCard({ line, title, meta, body, footer, inline }: BotCardProps) {
  const [open, setOpen] = useState(false);
  // An agent's page opens beside the conversation: over it the dialog would be in the way.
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
      {/* Not a button element: the line may hold links of its own. */}
      {/* biome-ignore lint/a11y/useSemanticElements: as above */}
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
