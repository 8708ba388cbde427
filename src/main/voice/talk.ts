/** Push-to-talk is not there yet; its channels stay unanswered, so the page offers nothing of it. */
export function initTalk(): void {}

export async function catDodge(_x: number, _y: number): Promise<void> {}
