/*
 * Simulates the machine's power state, which callers set through the fields or `happen`, and keeps
 * a list of power save blockers that has no effect on the machine.
 */
import { EventEmitter } from 'node:events';

class PowerMonitor extends EventEmitter {
  idleSeconds = 0;
  locked = false;
  onBatteryPower = false;

  getSystemIdleTime = () => this.idleSeconds;
  /**
   * A locked screen wins over idle time. Reaching the threshold exactly already counts as idle.
   */
  getSystemIdleState = (threshold: number) =>
    this.locked
      ? ('locked' as const)
      : this.idleSeconds >= threshold
        ? ('idle' as const)
        : ('active' as const);
  isOnBatteryPower = () => this.onBatteryPower;
  getCurrentThermalState = () => 'nominal' as const;

  /** Simulates an event of the machine, such as `suspend` or `lock-screen`. */
  happen(event: string): void {
    // The state changes before the event is emitted, so listeners that ask for it see the new one.
    if (event === 'lock-screen') this.locked = true;
    if (event === 'unlock-screen') this.locked = false;
    this.emit(event);
  }
}
export const powerMonitor = new PowerMonitor();

const blockers = new Map<number, string>();
let nextBlocker = 1;
export const powerSaveBlocker = {
  start: (type: 'prevent-app-suspension' | 'prevent-display-sleep') => {
    blockers.set(nextBlocker, type);
    // Returns the number just stored and then advances it, so a stopped blocker's number isn't
    // used again.
    return nextBlocker++;
  },
  stop: (id: number) => blockers.delete(id),
  isStarted: (id: number) => blockers.has(id),
};
