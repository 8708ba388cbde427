/*
 * Connects the marks on personal details in the composer with their menu and their note. The marks
 * are drawn in a mirror of the text, so a right click on the field is matched to a mark by its
 * coordinates. useMarkMenu keeps the mark that was hit, and MarkMenu shows the actions for it. The
 * menu and the note both report a rejected mark through reportDropTerm, while adding a term is
 * offered in the menu alone.
 */
import { MenuAt } from 'bolm-ui/menu';
import { MarksNote, marksMenuLabels, SpanItems } from 'bolm-ui/privacy/marks-menu';
import { MarksMirror, type MarksMirrorHandle, type MarksMirrorProps } from 'bolm-ui/privacy/marks-mirror';
import type { PseudonymSpan } from 'bolm-ui/privacy/spans';
import { type MouseEvent, type RefObject, useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { type ComposerPreview, useMarkedText, useMarks } from '@/privacy/composer-preview';
import { reportAddTerm, reportDropTerm } from '@/privacy/feedback-request';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { useOrgRole } from '@/ui/org-role';

interface ComposerMarksProps extends Omit<MarksMirrorProps, 'text'> {
  preview: ComposerPreview;
}

/** Marks personal details in the text. A separate component, so that a key press re-renders only these marks. */
export const ComposerMarks = ({ preview, ...mirror }: ComposerMarksProps) => (
  <MarksMirror {...mirror} text={useMarkedText(preview)} />
);

/**
 * Keeps the span itself and not its index, so an open menu still refers to the same detail if the
 * list of marks changes.
 */
interface MarkPoint {
  x: number;
  y: number;
  span: PseudonymSpan;
}

/** Opens a menu for a right click on a marked personal detail. Elsewhere in the field, the system's menu opens. */
export function useMarkMenu(mirror: RefObject<MarksMirrorHandle | null>) {
  const [at, setAt] = useState<MarkPoint | null>(null);
  return {
    at,
    open(event: MouseEvent) {
      const { clientX: x, clientY: y } = event;
      // Before the mirror is mounted, this is undefined, just as for a click beside the marks.
      const span = mirror.current?.at(x, y);
      if (!span) return;
      // Called only once a mark is found, since it suppresses the system's menu.
      event.preventDefault();
      setAt({ x, y, span });
    },
    close: () => setAt(null),
  };
}

/**
 * Shows nothing without an organisation, as both reports need its id. Adding a term is disabled
 * for people who can't administer the organisation, but rejecting a mark isn't.
 */
export function MarkMenu({ x, y, span, onClose }: MarkPoint & { onClose: () => void }) {
  const { orgId, canAdmin } = useOrgRole();
  return (
    orgId && (
      <MenuAt x={x} y={y} label={span.original} onClose={onClose}>
        <SpanItems
          span={span}
          typeLabel={entityTypeLabel(span.type)}
          labels={marksMenuLabels[currentLang()]}
          addDisabled={!canAdmin}
          onReject={() => reportDropTerm(orgId, span)}
          onAdd={() => reportAddTerm(orgId, span.original)}
        />
      </MenuAt>
    )
  );
}

interface ComposerMarksNoteProps {
  preview: ComposerPreview;
  takeFocus: () => void;
}

/**
 * Takes the organisation from the preview, whose marks it lists. With no organisation or no marks,
 * nothing is shown.
 */
export function ComposerMarksNote({ preview, takeFocus }: ComposerMarksNoteProps) {
  const { orgId } = preview;
  const spans = useMarks(preview);
  return (
    orgId &&
    spans.length > 0 && (
      <MarksNote
        spans={spans}
        labels={marksMenuLabels[currentLang()]}
        typeLabel={entityTypeLabel}
        onReject={(span) => reportDropTerm(orgId, span)}
        takeFocus={takeFocus}
      />
    )
  );
}
