/*
 * Draws the details of one search result and its buttons. The content comes from the result's own
 * `preview()`, while the buttons only report to the caller: the first calls `onOpen`, and the
 * second hands its action to `onOther` unexecuted.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import type { SearchResult } from './search-groups';

interface PreviewProps {
  result: SearchResult;
  onOpen: () => void;
  /** Closes the search and runs the action of the preview's second button. */
  onOther: (run: () => void) => void;
}

export function ResultPreview({ result, onOpen, onOther }: PreviewProps) {
  // Runs on every render, so a `preview` function must be cheap and free of side effects.
  const { icon, kind, title, body, open, second } = result.preview();
  return (
    <aside className="pal-preview bw-scroll" aria-label={translate('ars.preview')}>
      <p className="pal-kind">
        <Icon name={icon} size={13} />
        {kind}
      </p>
      <h3>{title}</h3>
      {body}
      <div className="pal-actions">
        <Button size="sm" variant="primary" tabIndex={-1} onClick={onOpen}>
          {open}
        </Button>
        {second && (
          <Button size="sm" variant="ghost" tabIndex={-1} onClick={() => onOther(second.run)}>
            {second.label}
          </Button>
        )}
      </div>
    </aside>
  );
}
