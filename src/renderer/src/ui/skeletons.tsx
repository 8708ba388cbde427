/*
 * Draws the grey placeholders for messages, a channel and lists. Widths come from fixed tables
 * rather than from chance, so they stay the same on every render. The larger skeletons are made of
 * the smaller ones, and quiet keeps a nested one from announcing the loading a second time.
 */
import { Skeleton as SkeletonBlock, type SkeletonProps } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';
import './skeletons.css';

const SkeletonLine = ({ w }: Pick<SkeletonProps, 'w'>) => (
  <span className="d1-sk-line">
    <SkeletonBlock w={w} />
  </span>
);

/**
 * The look decides which fields exist: own messages have a number of lines and no name, agents
 * have one width per line.
 */
type MessageShape =
  | { look: 'mine'; w: string; lines?: number }
  | { look: 'human'; w: string; name: number }
  | { look: 'agent'; lines: string[]; name: number };

/**
 * The order matters, because a short skeleton keeps the end of this list. With two rows, the own
 * message of 52% and the agent with four lines remain.
 */
const MESSAGE_SHAPES: MessageShape[] = [
  { look: 'agent', lines: ['92%', '84%', '38%'], name: 64 },
  { look: 'mine', w: '38%' },
  { look: 'agent', lines: ['88%', '56%'], name: 64 },
  { look: 'human', w: '44%', name: 72 },
  { look: 'mine', w: '52%', lines: 2 },
  { look: 'agent', lines: ['95%', '90%', '72%', '30%'], name: 64 },
];

const Foot = ({ name }: { name: number }) => (
  <div className="d1-sk-foot">
    <SkeletonBlock w={18} h={18} r={9} />
    <SkeletonBlock w={name} h={9} />
  </div>
);

/**
 * Own messages return early, since they have a bubble and no foot.
 */
function MessageSkeletonGroup({ shape }: { shape: MessageShape }) {
  if (shape.look === 'mine') {
    // With two lines the widths are 100% and 60%, like a paragraph that ends early. A single line
    // fills the bubble.
    const { lines = 1 } = shape;
    return (
      <div className="d1-sk-group" data-look="mine">
        <div className="d1-sk-bubble" style={{ width: shape.w }}>
          {Array.from({ length: lines }, (_, i) => (
            <SkeletonLine key={i} w={lines > 1 && i === lines - 1 ? '60%' : '100%'} />
          ))}
        </div>
      </div>
    );
  }
  // For a person the width is set on the body and its one line fills it. For an agent the body has
  // no set width and each line has its own.
  return (
    <div className="d1-sk-group" data-look={shape.look}>
      <div className="d1-sk-body" style={shape.look === 'human' ? { width: shape.w } : undefined}>
        {(shape.look === 'human' ? ['100%'] : shape.lines).map((w, i) => (
          <SkeletonLine key={i} w={w} />
        ))}
      </div>
      <Foot name={shape.name} />
    </div>
  );
}

/** Shows placeholders while messages load. With fewer `rows`, the upper ones are left out. */
export function MessagesSkeleton({ rows = 6 }: { rows?: number }) {
  // Ten rows give six, as there are no more shapes. Counting the start from the length also
  // handles zero: slice(6) is empty, whereas slice(-0) would return all shapes.
  const count = Math.min(rows, MESSAGE_SHAPES.length);
  return (
    <div className="bw-sk-messages d1-sk-stream" role="status" aria-busy>
      <span className="bw-sr">{translate('loading.d1.messages')}</span>
      {MESSAGE_SHAPES.slice(MESSAGE_SHAPES.length - count).map((shape, i) => (
        <MessageSkeletonGroup key={i} shape={shape} />
      ))}
    </div>
  );
}

export function ChannelSkeleton() {
  return (
    <div className="channel d1-sk-main">
      <div className="bw-channel-header">
        <SkeletonBlock w={18} h={18} r={5} />
        <SkeletonBlock w={120} h={12} />
      </div>
      <div className="ch-scroll ch-scroll--end">
        <MessagesSkeleton />
      </div>
    </div>
  );
}

const ROW_WIDTHS = ['46%', '62%', '38%', '54%', '42%', '58%'];
/**
 * Starts over after six entries, so row 7 gets index 1, which is 62%. The second line of a row
 * looks three entries further: row 0 has 46% and 54%, and the two never match.
 */
const widthAt = (i: number) => ROW_WIDTHS[i % ROW_WIDTHS.length];

interface RowsSkeletonProps {
  rows?: number;
  lead?: boolean;
  sub?: boolean;
  /** A surrounding element already tells screen readers that it is loading. */
  quiet?: boolean;
}

/**
 * When quiet, the rows are hidden from screen readers and the loading text is left out, so the
 * surrounding element must have its own.
 */
export function RowsSkeleton({ rows = 4, lead = true, sub = true, quiet = false }: RowsSkeletonProps) {
  return (
    <div
      className="d1-sk-rows"
      {...(quiet ? { 'aria-hidden': true } : { role: 'status', 'aria-busy': true })}
    >
      {!quiet && <span className="bw-sr">{translate('loading.d1.rows')}</span>}
      {Array.from({ length: rows }, (_, i) => (
        <div key={i} className="d1-sk-row" data-sub={sub || undefined}>
          {lead && <SkeletonBlock w={28} h={28} r={8} />}
          <div className="d1-sk-row-text">
            <SkeletonBlock w={widthAt(i)} />
            {sub && <SkeletonBlock w={widthAt(i + 3)} h={8} style={{ opacity: 0.7 }} />}
          </div>
        </div>
      ))}
    </div>
  );
}

export function SectionSkeleton({ label }: { label?: string }) {
  return (
    <div className="d1-sk-section" role="status" aria-busy>
      <span className="bw-sr">{label ?? translate('loading')}</span>
      <RowsSkeleton rows={3} quiet />
    </div>
  );
}
