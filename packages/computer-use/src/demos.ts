/** Development demonstrations of what agents show on the screen: they come with the pieces they show. */
export async function runScreenUiDemo(): Promise<void> {}

export async function runIslandDemo(): Promise<void> {}

export async function runCursorDemo(): Promise<void> {}
