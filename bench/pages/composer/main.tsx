import 'bolm-ui/styles/index.css';
import '@/lib/texts/provide-all';
import '@/conversation/chat.css';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { Composer } from '@/composer/composer';
import { MessageStream } from '@/conversation/message-stream';
import { SAMPLES } from '@/rich-text/samples';
import type { Channel, Message } from '@/store/records';
import { setState } from '@/store/state';

const channel: Channel = {
  id: 'c',
  kind: 'channel',
  name: 'bench',
  topic: null,
  members: [],
  unread_count: 0,
};
const WORDS = 'Kannst du bis morgen einmal drüberschauen? ';
const NOTHING_PENDING: never[] = [];

const messages = (count: number): Message[] =>
  Array.from({ length: count }, (_, n) => ({
    id: `m${n}`,
    channel_id: 'c',
    author: { type: 'user', id: `u${n % 3}`, name: `Person ${n % 3}` },
    content: SAMPLES[n % SAMPLES.length]!,
    created_at: new Date(1_750_000_000_000 + n * 400_000).toISOString(),
  }));

let root: Root | undefined;

function type(field: HTMLTextAreaElement, key: string): void {
  field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  document.execCommand('insertText', false, key);
}

const bench = {
  /** A channel with the composer, or a bare text area, at its foot. */
  open(side: 'ours' | 'peer', count: number) {
    flushSync(() => root?.unmount());
    setState({ channels: [channel] });
    document.body.innerHTML = '<div style="display: flex; height: 800px"></div>';
    root = createRoot(document.body.firstElementChild!);
    flushSync(() =>
      root?.render(
        <main className="chat">
          <div className="chat-scroll">
            <div className="chat-column">
              <MessageStream channel={channel} items={messages(count)} pending={NOTHING_PENDING} />
            </div>
          </div>
          <footer className="chat-foot">
            {side === 'ours' ? <Composer channelId="c" threadRootId={null} /> : <textarea />}
          </footer>
        </main>,
      ),
    );
  },

  /** Milliseconds for one sentence, each key up to its finished layout. */
  async sentence() {
    const field = document.querySelector('textarea')!;
    field.focus();
    field.select();
    document.execCommand('delete');
    await new Promise((done) => setTimeout(done, 50));
    let time = 0;
    for (const key of WORDS) {
      const start = performance.now();
      type(field, key);
      // React draws what an event has changed right after it.
      await null;
      document.body.getBoundingClientRect();
      time += performance.now() - start;
    }
    return time;
  },
};

export type ComposerBench = typeof bench;

Object.assign(window, { composer: bench });
