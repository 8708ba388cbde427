/** Agents' own pointers on the screen: none yet. */
export function registerCursorsIPC(): void {}
