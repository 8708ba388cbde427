/*
 * Makes readable names from technical ones, for modules and event types.
 */
import { getState } from '@/store/state';

/**
 * "web_hook-event" becomes "Web hook event"; text made only of separators is returned unchanged.
 */
export function humanizeName(text: string): string {
  const words = text.replace(/[_-]+/g, ' ').trim();
  return words ? words.charAt(0).toUpperCase() + words.slice(1) : text;
}

export const moduleDisplayName = (id: string | null | undefined): string =>
  id ? getState().moduleNames[id] || humanizeName(id) : '';

/** Returns the last part of an event's type in words. */
export const eventTypeLabel = (type: string | null | undefined): string =>
  type ? humanizeName(type.split(/[.:/]/).filter(Boolean).at(-1) ?? type) : '';
