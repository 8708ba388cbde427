/** Development demonstrations of what agents show on the screen. */

export { runCursorDemo } from './cursors/demo';
export { runIslandDemo } from './island/demo';
export { runScreenUiDemo } from './screen-ui/demo/demo';
