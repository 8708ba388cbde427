import 'bolm-ui/styles/index.css';
import '@/lib/texts/provide-all';
import '@/conversation/chat.css';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { Composer } from '@/composer/composer';
import { MessageStream } from '@/conversation/list/message-stream';
import { setState } from '@/store/state';
import { channel, messageAt, NOTHING_PENDING } from '../sample-channel';

const WORDS = 'Kannst du bis morgen einmal drüberschauen? ';

let root: Root | undefined;

function type(field: HTMLTextAreaElement, key: string): void {
  field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  document.execCommand('insertText', false, key);
}

const bench = {
  /** Renders a channel with the composer, or with a bare text area, below it. */
  open(side: 'ours' | 'peer', count: number) {
    flushSync(() => root?.unmount());
    setState({ channels: [channel] });
    const messages = Array.from({ length: count }, (_, n) => messageAt(n));
    document.body.innerHTML = '<div style="display: flex; height: 800px"></div>';
    root = createRoot(document.body.firstElementChild!);
    flushSync(() =>
      root?.render(
        <main className="chat">
          <div className="chat-scroll">
            <div className="chat-column">
              <MessageStream channel={channel} items={messages} pending={NOTHING_PENDING} />
            </div>
          </div>
          <footer className="chat-foot">
            {side === 'ours' ? <Composer channelId="c" threadRootId={null} /> : <textarea />}
          </footer>
        </main>,
      ),
    );
  },

  /** Types a sentence and returns the time in ms, including the layout after each key. */
  async sentence() {
    const field = document.querySelector('textarea')!;
    field.focus();
    field.select();
    document.execCommand('delete');
    // Wait until animations from the previous sentence have ended, because they would slow down this one.
    await new Promise((done) => setTimeout(done, 50));
    await Promise.allSettled(document.getAnimations().map(({ finished }) => finished));
    let time = 0;
    for (const key of WORDS) {
      const start = performance.now();
      type(field, key);
      // React renders the changes of an event in the next microtask.
      await null;
      document.body.getBoundingClientRect();
      time += performance.now() - start;
    }
    return time;
  },
};

export type ComposerBench = typeof bench;

Object.assign(window, { composer: bench });
