import { StatusChip } from '../badge';
import { isRecord, textOf } from '../fields';
import { Icon } from '../icon';
import { type KitLanguage, useKitLanguage } from '../language';

interface DeliveryItem {
  agentId: string;
  /** The run that receives the message. */
  runId: string | null;
  pending: boolean;
}

/** How a message reaches agents that were already working when it was written. */
export interface DeliveryView {
  items: DeliveryItem[];
  pending: boolean;
}

/** Reads the `delivery` field of a message. Returns null in the usual case, where the message starts its own run. */
export function readDelivery(value: unknown): DeliveryView | null {
  const items = (Array.isArray(value) ? value : []).flatMap((one: unknown): DeliveryItem[] =>
    isRecord(one) && textOf(one.agent_id)
      ? [
          {
            agentId: textOf(one.agent_id),
            runId: textOf(one.run_id) || null,
            pending: one.state === 'pending',
          },
        ]
      : [],
  );
  return items.length ? { items, pending: items.some((item) => item.pending) } : null;
}

const WORDS: Record<KitLanguage, { waits: string; taken: string; and: string }> = {
  de: { waits: 'Wartet', taken: 'In laufender Arbeit', and: 'und' },
  en: { waits: 'Waiting', taken: 'In running work', and: 'and' },
};

/** Agents on Zavi's own runtime read new messages while they work, others only between two steps. */
const noteOf = (
  names: string,
  many: boolean,
  readsAlong: boolean,
  pending: boolean,
  language: KitLanguage,
) => {
  if (language === 'de') {
    if (!pending) return `${names} ${many ? 'haben' : 'hat'} es in die laufende Arbeit aufgenommen.`;
    return `${names} ${many ? 'lesen' : 'liest'} es ${readsAlong ? 'gleich mit' : 'nach dem laufenden Schritt'}.`;
  }
  if (!pending) return `${names} took it into the running work.`;
  return `${names} will read it ${readsAlong ? 'in a moment' : 'after the current step'}.`;
};

interface DeliveryBadgeProps {
  delivery: DeliveryView;
  /** Opens the run that receives the message, if there is one. */
  onClick?: () => void;
}

export function DeliveryBadge({ delivery, onClick }: DeliveryBadgeProps) {
  const words = WORDS[useKitLanguage()];
  const chip = (
    <StatusChip tone={delivery.pending ? 'neutral' : 'ok'} icon={delivery.pending ? 'clock' : 'check'}>
      {delivery.pending ? words.waits : words.taken}
    </StatusChip>
  );
  if (!onClick) return chip;
  return (
    <button type="button" className="bw-delivery" onClick={onClick}>
      {chip}
    </button>
  );
}

interface DeliveryNoteProps {
  delivery: DeliveryView;
  nameOf: (agentId: string) => string;
  runtimeOf: (agentId: string) => string | null | undefined;
}

export function DeliveryNote({ delivery, nameOf, runtimeOf }: DeliveryNoteProps) {
  const language = useKitLanguage();
  const { pending } = delivery;
  const about = delivery.items.filter((item) => item.pending === pending);
  const names = about.map((item) => nameOf(item.agentId));
  const readsAlong = about.every((item) => (runtimeOf(item.agentId) || 'zavi') === 'zavi');
  const list = [names.slice(0, -1).join(', '), names.at(-1)].filter(Boolean);
  return (
    <p className="bw-delivery-note">
      <Icon name={pending ? 'clock' : 'check'} size={12} />
      {noteOf(list.join(` ${WORDS[language].and} `), names.length > 1, readsAlong, pending, language)}
    </p>
  );
}
