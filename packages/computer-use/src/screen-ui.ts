/** Agents' hints, questions and cards on the screen: none yet. */
export function registerScreenUiIPC(): void {}
