/** Development demonstrations of what agents show on the screen: they come with the pieces they show. */
export async function runScreenUiDemo(): Promise<void> {}

export { runCursorDemo } from './cursors/demo';
export { runIslandDemo } from './island/demo';
