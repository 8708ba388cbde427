/** About the width in pixels of an input's padding and border, where the caret can't be. */
const INPUT_END = 28;

let canvas: CanvasRenderingContext2D | null | undefined;

function textWidth(input: HTMLInputElement, text: string): number {
  if (canvas === undefined) canvas = document.createElement('canvas').getContext('2d');
  if (!canvas) return 0;
  const { fontWeight, fontSize, fontFamily } = getComputedStyle(input);
  canvas.font = `${fontWeight} ${fontSize} ${fontFamily}`;
  return canvas.measureText(text).width;
}

/**
 * Makes the mascots look at the caret. They follow the pointer, so this dispatches a pointer event for its position.
 */
export function pointMascotsAtCaret(input: HTMLInputElement): void {
  // Inputs of the type "email" don't report the position of their caret.
  const caret = input.selectionStart ?? input.value.length;
  const text = input.type === 'password' ? '•'.repeat(caret) : input.value.slice(0, caret);
  const box = input.getBoundingClientRect();
  const start = box.left + (Number.parseFloat(getComputedStyle(input).paddingLeft) || 0);
  window.dispatchEvent(
    new PointerEvent('pointermove', {
      clientX: start + Math.min(textWidth(input, text), Math.max(0, box.width - INPUT_END)),
      clientY: box.top + box.height / 2,
    }),
  );
}

export const isMarkedPasswordInput = (element: Element | null): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.dataset.pw === '1';
