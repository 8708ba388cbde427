/** Fills `{name}` in one pass, so braces inside a value stay as they are. A missing value leaves its placeholder. */
export function fillText(text: string, vars: Record<string, unknown>): string {
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(vars, name) ? String(vars[name] ?? placeholder) : placeholder,
  );
}
