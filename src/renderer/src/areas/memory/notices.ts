import { Listeners } from 'bolm-ui/listeners';
import { showToast } from 'bolm-ui/toast';

const receivers = new Listeners<[text: string]>('memory');
let shown = 0;

/** Registers a function that shows success messages. Without one, they are shown as normal toasts. */
export function onMemoryNotice(receiver: (text: string) => void): () => void {
  const end = receivers.subscribe(receiver);
  shown += 1;
  return () => {
    shown -= 1;
    end();
  };
}

export function notifyMemory(title: string): void {
  if (shown > 0) receivers.notify(title);
  else showToast({ title, tone: 'ok' });
}
