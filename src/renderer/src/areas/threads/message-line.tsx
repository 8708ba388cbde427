/*
 * Renders one line for a message: its author in bold, the place, an optional thread hint and, at
 * the end, its topic label as a badge with a tooltip.
 */
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { topicLabel } from '@/rules/labels';

interface MessageLineProps {
  message: Message;
  place: string;
  inThread?: boolean;
}

/** Shows the author and the place of a message, and its label. */
export function MessageLine({ message, place, inThread }: MessageLineProps) {
  // An empty or missing label leaves out the whole badge, tooltip included.
  const label = topicLabel(message);
  return (
    <span className="thr-line">
      <span className="thr-who">
        <b>{message.author.name}</b>
        {translate('art.in', { place })}
        {inThread && translate('art.inThread')}
      </span>
      {label && (
        <span className="thr-label" title={translate('threads.label', { label })}>
          {label}
        </span>
      )}
    </span>
  );
}
