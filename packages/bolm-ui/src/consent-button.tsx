import { Button, type ButtonProps } from './button';
import { useIgnoreHastyClicks } from './ignore-hasty-clicks';

interface ConsentButtonProps extends Omit<ButtonProps, 'ref'> {
  /** Identifies what the person agrees to by clicking. After a change, the button ignores clicks for a moment. */
  about?: string;
}

/** A button that allows, sends or answers something. It ignores clicks that were meant for something else. */
export const ConsentButton = ({ about, ...props }: ConsentButtonProps) => (
  <Button ref={useIgnoreHastyClicks(about)} data-consent {...props} />
);
