import type { RuntimeAck } from '@/lib/api/organisations';
import { translate } from '@/lib/texts/translate';
import { runtimeAckText } from './runtime-ack';
import './runtime-ack.css';

/** The text that an admin confirms for the organisation. `admin` is false for people who may only read it. */
export function RuntimeAckText({ ack, admin }: { ack: RuntimeAck; admin: boolean }) {
  const text = runtimeAckText(ack);
  if (!text) return null;
  return (
    <div className="rack-text">
      <p className="bw-label">{translate(admin ? 'rack.textAdmin' : 'rack.textMember')}</p>
      <blockquote>{text}</blockquote>
    </div>
  );
}
