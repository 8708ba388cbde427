import type { BrowserWindow } from 'electron';

export interface TalkAccess {
  apiUrl: string;
  getToken(): string | null;
  revealBolm(): void;
  getBolmWindow(): BrowserWindow | null;
}

/** Push-to-talk is not there yet; its channels stay unanswered, so the page offers nothing of it. */
export function initTalk(_access: TalkAccess): void {}

export function catDodge(): void {}
