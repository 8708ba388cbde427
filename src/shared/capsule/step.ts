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

/** An agent's current action on this computer. Leaves out all that it types, runs or shows, which may be secret. */
export interface CapsuleStep {
  kind: StepKind;
  /** Shortened name of a button, an app or a file. */
  target?: string;
  /** The names of pressed keys. */
  keys?: string[];
}

/** The second line of an agent's row. */
export interface AgentProgress {
  /** From 0 to 1; null if the progress is unknown. */
  value: number | null;
  label?: string;
}
