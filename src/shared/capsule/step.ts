export const STEP_KINDS = [
  'screenshot',
  'windows',
  'focused',
  'scan',
  'system',
  'move',
  'click',
  'clickLabel',
  'scroll',
  'type',
  'keys',
  'launch',
  'focus',
  'clipboardRead',
  'clipboardWrite',
  'listFiles',
  'readFile',
  'writeFile',
  'deleteFile',
  'uploadFile',
  'command',
  'show',
  'ask',
  'approval',
  'other',
] as const;

export type StepKind = (typeof STEP_KINDS)[number];

/** What an agent does on this computer now: never what it types, runs or shows, which may be secret. */
export interface CapsuleStep {
  kind: StepKind;
  /** A button's label, an app's name or a file's, kept short. */
  target?: string;
  /** The names of pressed keys. */
  keys?: string[];
}

/** The second line of an agent's row. */
export interface AgentProgress {
  /** From 0 to 1; null when nobody knows how far it is. */
  value: number | null;
  label?: string;
}
