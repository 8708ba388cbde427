import { Icon } from '../icon';

/** Covers its positioned container while files are dragged over the window. */
export function DropOverlay({ title, hint }: { title: string; hint?: string }) {
  return (
    <div className="bw-dz-scrim" role="status">
      <div className="bw-dz-card">
        <Icon name="upload" size={24} />
        <strong>{title}</strong>
        {hint && <span>{hint}</span>}
      </div>
    </div>
  );
}
