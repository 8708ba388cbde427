import { getState } from '../state';

type Place = () => string | null;

const places = new Map<string, Place>();

/**
 * Registers a function that returns the id of the message being read in a channel, or null at the newest one. Returns a
 * function that removes it.
 */
export function registerReaderPlace(channelId: string, place: Place): () => void {
  places.set(channelId, place);
  return () => {
    if (places.get(channelId) === place) places.delete(channelId);
  };
}

/** Returns the id of the older message that the person is reading or jumping to, or null at the newest one. */
export function readerPlace(channelId: string): string | null {
  const { focusMessage } = getState();
  if (focusMessage?.channelId === channelId) return focusMessage.messageId;
  return places.get(channelId)?.() ?? null;
}
