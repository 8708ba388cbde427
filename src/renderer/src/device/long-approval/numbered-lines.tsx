import type { NumberedLine } from '@shared/bolm-bridge';
import type { CSSProperties } from 'react';
import { translate } from '@/lib/texts/translate';

/** How many lines are in a block. The browser only lays out the blocks that are visible. */
const BLOCK = 100;

interface NumberedLinesProps {
  label: string;
  lines: NumberedLine[];
  count: number;
}

/** Shows a long text with line numbers, and wraps lines that don't fit. */
export function NumberedLines({ label, lines, count }: NumberedLinesProps) {
  const blocks = Array.from({ length: Math.ceil(lines.length / BLOCK) }, (_, at) =>
    lines.slice(at * BLOCK, (at + 1) * BLOCK),
  );
  const last = lines.at(-1)![0];
  return (
    <>
      <p className="long-approval-label">
        {label}
        <span>{translate('longApproval.lines', { n: count })}</span>
      </p>
      <div
        className="numbered-lines"
        style={{ '--digits': String(last).length, '--block': BLOCK } as CSSProperties}
      >
        {blocks.map((block, at) => (
          <ol key={at}>
            {block.map(([number, text], line) => (
              <li key={line} value={number}>
                {text}
              </li>
            ))}
          </ol>
        ))}
      </div>
    </>
  );
}
