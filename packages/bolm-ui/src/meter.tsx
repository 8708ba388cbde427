interface MeterProps {
  used: number;
  limit: number;
  label: string;
  /** The shares of the limit from which the meter warns or counts as full. */
  warn?: number;
  full?: number;
}

export function Meter({ used, limit, label, warn = 0.75, full = 0.95 }: MeterProps) {
  const part = limit > 0 ? Math.min(1, Math.max(0, used / limit)) : 0;
  return (
    // biome-ignore lint/a11y/useSemanticElements: the native meter can't be styled the same everywhere
    <div
      className="bw-progress bw-meter"
      role="meter"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(part * 100)}
      data-level={part >= full ? 'full' : part >= warn ? 'warn' : undefined}
    >
      <span style={{ scale: `${part} 1` }} />
    </div>
  );
}
