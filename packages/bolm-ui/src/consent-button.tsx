import { Button, type ButtonProps } from './button';
import { useSteadyPress } from './steady-press';

interface ConsentButtonProps extends Omit<ButtonProps, 'ref'> {
  /** What the person agrees to by clicking. After a change, the button ignores clicks for a moment. */
  about?: string;
}

/** A button that allows, sends or answers something. It ignores clicks that were meant for something else. */
export const ConsentButton = ({ about, ...props }: ConsentButtonProps) => (
  <Button ref={useSteadyPress(about)} data-consent {...props} />
);
