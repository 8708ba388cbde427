/*
 * Builds the object that represents a page's main frame. Its address and origin are getters that
 * ask the page's contents on each read, so one frame object stays correct after navigation.
 */
import type { Electron } from './face';

interface FrameOwner {
  id: number;
  getURL: () => string;
  isDestroyed: () => boolean;
  executeJavaScript: (code: string) => Promise<unknown>;
  send: (channel: string, ...args: unknown[]) => void;
}

/** Creates a page's main frame. The application compares it with the sender of each message. */
export function makeFrame(contents: FrameOwner): Electron.WebFrameMain {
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
    // A getter, because `frame` has no value yet while this literal is being evaluated.
    get top() {
      return frame;
    },
    isDestroyed: () => contents.isDestroyed(),
    executeJavaScript: (code: string) => contents.executeJavaScript(code),
    send: (channel: string, ...args: unknown[]) => contents.send(channel, ...args),
  };
  return frame as unknown as Electron.WebFrameMain;
}

/**
 * File addresses need their own case, since URL reports their origin as the text 'null'.
 */
function originOf(url: string): string {
  if (!URL.canParse(url)) return 'null';
  const { origin, protocol } = new URL(url);
  return protocol === 'file:' ? 'file://' : origin;
}
