import { Button } from 'bolm-ui/button';
import { Skeleton } from 'bolm-ui/skeleton';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import './texts';

interface AgentPaneScrollProps {
  children: ReactNode;
  /** Stays visible below the scrolling content. */
  bar?: ReactNode;
}

/** The scrolling body of a page. */
export const AgentPaneScroll = ({ children, bar }: AgentPaneScrollProps) => (
  <>
    <div className="ap-scroll bw-scroll" data-shows-alerts>
      {children}
    </div>
    {bar}
  </>
);

export const AgentPaneSkeleton = () => (
  <div className="ap-skeleton" role="status" aria-label={translate('loading')}>
    <Skeleton h={40} r={8} />
    <Skeleton h={120} r={8} />
    <Skeleton h={40} r={8} />
  </div>
);

interface AgentSaveBarProps {
  dirty: boolean;
  busy: boolean;
  onSave: () => void;
  /** Without it, there is no button that discards the edits. */
  onDiscard?: () => void;
  label?: string;
  /** Says what is missing or not saved yet. The default is a general text about unsaved changes. */
  note?: string;
  /** Whether the form can't be saved yet, because something is missing. */
  disabled?: boolean;
}

export function AgentSaveBar(props: AgentSaveBarProps) {
  const { dirty, busy, onSave, onDiscard, label, note, disabled } = props;
  if (!dirty && !busy) return null;
  return (
    <footer className="ap-bar">
      <span>{note ?? translate('ac.unsaved')}</span>
      {onDiscard && (
        <Button variant="ghost" size="sm" disabled={busy} onClick={onDiscard}>
          {translate('ac.discard')}
        </Button>
      )}
      <Button variant="primary" size="sm" loading={busy} disabled={disabled} onClick={onSave}>
        {label ?? translate('ac.save')}
      </Button>
    </footer>
  );
}
