import { MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { AddTermItem, marksMenuLabels } from 'bolm-ui/privacy/marks-menu';
import { cleanTerm } from 'bolm-ui/privacy/spans';
import { currentLang, translate } from '@/lib/texts/translate';
import { reportAddTerm, reportMissedTerm } from '@/privacy/feedback-request';
import { useFeedbackShare } from '@/privacy/org-flags';
import { useOrgRole } from '@/ui/org-role';
import '@/privacy/texts';

const TERM_MAX = 120;

export interface TermPoint {
  x: number;
  y: number;
  term: string;
}

/** Returns the text selected in an element, if it is on one line and short enough to be a term. */
export function selectedTerm(body: HTMLElement | null): string | null {
  const selection = getSelection();
  if (!selection || selection.isCollapsed) return null;
  if (!body?.contains(selection.anchorNode) || !body.contains(selection.focusNode)) return null;
  const term = selection.toString().trim();
  const { length } = cleanTerm(term);
  return length >= 2 && length <= TERM_MAX && !term.includes('\n') ? term : null;
}

interface TermMenuProps extends TermPoint {
  /** The text of the message that contains the term. */
  text: string;
  onCopy: (term: string) => void;
  onClose: () => void;
}

/** Offers to copy or report a term that the person has selected in a message of their own. */
export function TermMenu({ x, y, term, text, onCopy, onClose }: TermMenuProps) {
  const { orgId, canAdmin } = useOrgRole();
  const canShare = useFeedbackShare(orgId);
  return (
    orgId && (
      <MenuAt x={x} y={y} label={term} onClose={onClose}>
        <MenuItem icon="copy" onSelect={() => onCopy(term)}>
          {translate('error.copy')}
        </MenuItem>
        <MenuSeparator />
        <AddTermItem
          term={cleanTerm(term)}
          disabled={!canAdmin}
          labels={marksMenuLabels[currentLang()]}
          onAdd={() => reportAddTerm(orgId, term, text)}
        />
        {canShare && (
          <MenuItem icon="alert" onSelect={() => reportMissedTerm(orgId, text, term)}>
            {translate('privacy.missedMenu')}
          </MenuItem>
        )}
      </MenuAt>
    )
  );
}
