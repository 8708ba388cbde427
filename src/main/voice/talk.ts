import type { Host } from '@shared/ipc/host';

/** Push-to-talk is not there yet; its channels stay unanswered, so the page offers nothing of it. */
export function initTalk(_host: Host): void {}

export function catDodge(): void {}
