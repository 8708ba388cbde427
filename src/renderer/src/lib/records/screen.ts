/**
 * Describes a screen's state and the ticket with the address for connecting to it.
 */
export interface ScreenStatus {
  enabled: boolean;
  running: boolean;
  width: number;
  height: number;
  can_control: boolean;
  memory_used_mb?: number | null;
  memory_limit_mb?: number | null;
}

export interface ScreenTicket {
  url: string;
  can_control: boolean;
}
