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

/** What is selected inside an element, when it can be the name of something. */
export function selectedTerm(body: HTMLElement | null): string | null {
  const selection = getSelection();
  if (!selection || selection.isCollapsed) return null;
  if (!body?.contains(selection.anchorNode) || !body.contains(selection.focusNode)) return null;
  const term = selection.toString().trim();
  const { length } = cleanTerm(term);
  return length >= 2 && length <= TERM_MAX && !term.includes('\n') ? term : null;
}

interface TermMenuProps extends TermPoint {
  /** The message that it was selected in. */
  text: string;
  onCopy: (term: string) => void;
  onClose: () => void;
}

/** What can be done with words selected in an own message. */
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
