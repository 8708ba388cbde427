/** Tools that produce real input or change the window in front. */
const INPUT_TOOLS = [
  'os_mouse_move',
  'os_mouse_click',
  'os_click',
  'os_scroll',
  'os_type',
  'os_keyboard_type',
  'os_keyboard_press',
  'os_launch_app',
  'os_window_focus',
];

let lastAgentInputAt = 0;

export function noteAgentTool(tool: string): void {
  if (INPUT_TOOLS.includes(tool)) lastAgentInputAt = performance.now();
}

/** Whether an agent has produced input in the last `windowMs`. If so, the system's idle time isn't the person's. */
export const agentInputRecent = (windowMs: number): boolean =>
  lastAgentInputAt !== 0 && performance.now() - lastAgentInputAt < windowMs;
