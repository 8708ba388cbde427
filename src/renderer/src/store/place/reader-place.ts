import { getState } from '../state';

type Place = () => string | null;

const places = new Map<string, Place>();

/** The view that shows a channel tells which message is being read, or null at the newest. Returns what ends it. */
export function tellReaderPlace(channelId: string, place: Place): () => void {
  places.set(channelId, place);
  return () => {
    if (places.get(channelId) === place) places.delete(channelId);
  };
}

/** Where somebody reads away from the newest message, or is about to. */
export function readerPlace(channelId: string): string | null {
  const { focusMessage } = getState();
  if (focusMessage?.channelId === channelId) return focusMessage.messageId;
  return places.get(channelId)?.() ?? null;
}
