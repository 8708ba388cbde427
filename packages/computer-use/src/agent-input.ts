/** Whether an agent moved the mouse or typed on this computer less than that long ago: none can yet. */
export const agentInputRecent = (_windowMs: number): boolean => false;
