/*
 * Renders a card's body, one piece of markup for each block. The blocks come from `readElement`,
 * which has already shortened their texts and dropped empty ones, so nothing is checked again
 * here.
 */
import { ProgressBar } from 'bolm-ui/progress-bar';
import type { Block } from './elements';

export const Blocks = ({ blocks }: { blocks: readonly Block[] }) => (
  <div className="os-blocks">
    {blocks.map((block, at) => (
      <BlockView key={at} block={block} />
    ))}
  </div>
);

/**
 * There is no default case, so a type added to `Block` needs a case here too.
 */
function BlockView({ block }: { block: Block }) {
  switch (block.type) {
    case 'text':
      return <p className="os-prose">{block.text}</p>;
    case 'facts':
      return (
        <dl className="os-facts">
          {block.items.map(({ label, value }, at) => (
            <div key={at}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      );
    case 'status':
      return (
        <p className="os-status" data-tone={block.tone}>
          {block.label}
        </p>
      );
    case 'list':
      return (
        <ul className="os-list">
          {block.items.map(({ title, trailing, tone }, at) => (
            <li key={at} data-tone={tone}>
              <span>{title}</span>
              <b>{trailing}</b>
            </li>
          ))}
        </ul>
      );
    // A null `value` means that the agent gave no usable number, and is passed on as undefined. A
    // value of 0 stays 0.
    case 'progress':
      return (
        <div className="os-progress">
          <ProgressBar value={block.value ?? undefined} label={block.label} />
          {block.label && <span>{block.label}</span>}
        </div>
      );
  }
}
