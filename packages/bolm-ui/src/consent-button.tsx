import { Button, type ButtonProps } from './button';
import { useSteadyPress } from './steady-press';

interface ConsentButtonProps extends Omit<ButtonProps, 'ref'> {
  /** What the press agrees to. When it changes, the button counts as new. */
  about?: string;
}

/** A button by which the person allows, sends or answers something: it takes no press meant for something else. */
export const ConsentButton = ({ about, ...props }: ConsentButtonProps) => (
  <Button ref={useSteadyPress(about)} data-consent {...props} />
);
