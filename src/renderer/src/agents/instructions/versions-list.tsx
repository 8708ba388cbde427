/*
 * Shows the version history below the instructions as a collapsible list. The hook supplies the
 * versions and the decisions, the rows add state and actions, and this component decides which
 * version is compared and when a decision must first be confirmed. A version given as the focus
 * opens the list, is compared at once and is scrolled into view as soon as it has loaded.
 */
import { Disclosure } from 'bolm-ui/disclosure';
import { useEffect, useMemo, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import type { InstructionAction } from '@/rules/instruction-actions';
import { useInstructionVersions } from './use-instruction-versions';
import { VersionItem } from './version-item';
import { instructionVersionRows } from './version-rows';
import './texts';
import './versions.css';

interface InstructionVersionsListProps {
  agentId: string;
  agentName: string;
  /** The instructions in the form, including unsaved edits. */
  current: string;
  /** The version that is opened and scrolled into view at first. */
  focusVersion?: string | null;
  onInstructions: (instructions: string) => void;
  /** Called before a version replaces the instructions. Calls `decide` now, or once the person agrees. */
  beforeReplacing: (decide: () => void) => void;
}

/** Lists the versions of an agent's instructions, with their changes and the actions that are possible. */
export function InstructionVersionsList(props: InstructionVersionsListProps) {
  const { agentId, agentName, current, focusVersion = null, onInstructions, beforeReplacing } = props;
  const { versions, failed, deciding, decide } = useInstructionVersions(agentId, onInstructions);
  // Accepting and reverting replace the instructions, so they pass through `beforeReplacing`,
  // which may hold them back. A rejection leaves the instructions alone and runs directly.
  const press = (versionId: string, action: InstructionAction) => {
    const go = () => void decide(versionId, action);
    if (action === 'reject') go();
    else beforeReplacing(go);
  };
  const rows = useMemo(() => instructionVersionRows(versions ?? []), [versions]);
  // The focus counts only for the first render. Afterwards the person's clicks decide, even if the
  // prop changes.
  const [open, setOpen] = useState(focusVersion !== null);
  // The id of the one version whose texts are shown, or null. Opening another version closes the
  // previous one.
  const [compared, setCompared] = useState(focusVersion);

  const focused = useRef<HTMLLIElement>(null);
  // False until the versions have loaded, and also if the wanted version isn't among them.
  const isListed = rows.some(({ version }) => version.id === focusVersion);
  useEffect(() => {
    // Runs when the version first appears, not on every reload, so the page doesn't jump after a
    // decision.
    if (isListed) focused.current?.scrollIntoView({ block: 'nearest' });
  }, [isListed]);

  // These returns must stay below the hooks, which React needs in the same order on every render.
  if (failed) return <p className="ap-quiet">{translate('selfEdit.versionsFailed')}</p>;
  // Covers both an empty history and one that is still loading, so nothing flashes up before the
  // answer arrives.
  if (rows.length === 0) return null;
  return (
    <Disclosure
      className="ap-versions"
      label={translate('selfEdit.versionsCount', { count: rows.length })}
      open={open}
      onOpenChange={setOpen}
    >
      <ol>
        {rows.map((row) => {
          const { id } = row.version;
          const isOpen = compared === id;
          return (
            <VersionItem
              key={id}
              ref={id === focusVersion ? focused : undefined}
              row={row}
              agentName={agentName}
              current={current}
              selected={id === focusVersion}
              open={isOpen}
              onOpen={() => setCompared(isOpen ? null : id)}
              deciding={deciding}
              onDecide={(action) => press(id, action)}
            />
          );
        })}
      </ol>
    </Disclosure>
  );
}
