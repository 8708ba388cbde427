import { Icon } from './icon';
import { useKitText } from './texts';

/** The number in front of a step, replaced by a check mark once the step is done. */
export function StepNumber({ n, done }: { n: number; done?: boolean }) {
  const text = useKitText();
  return (
    <span className="bw-step-n" data-done={done || undefined} role="img" aria-label={`${text('step')} ${n}`}>
      {done ? <Icon name="check" size={14} /> : n}
    </span>
  );
}
