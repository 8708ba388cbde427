/** Agents' own pointers on the screen: none yet. */
export function registerCursorsIPC(): void {}

export async function runCursorDemo(): Promise<void> {}
