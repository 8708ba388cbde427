import type { Electron } from './face';
import type { WebContents } from './web-contents';

/** The main frame as messages name it. There is one per page, so that senders can be compared with it. */
export function makeFrame(contents: WebContents): Electron.WebFrameMain {
  const frame = {
    processId: contents.id,
    routingId: 1,
    frameTreeNodeId: contents.id,
    name: '',
    parent: null,
    frames: [],
    framesInSubtree: [],
    get url() {
      return contents.getURL();
    },
    get origin() {
      return originOf(contents.getURL());
    },
    get top() {
      return frame;
    },
    isDestroyed: () => contents.isDestroyed(),
    executeJavaScript: (code: string) => contents.executeJavaScript(code),
    send: (channel: string, ...args: unknown[]) => contents.send(channel, ...args),
  };
  return frame as unknown as Electron.WebFrameMain;
}

function originOf(url: string): string {
  if (!URL.canParse(url)) return 'null';
  const { origin, protocol } = new URL(url);
  return protocol === 'file:' ? 'file://' : origin;
}
