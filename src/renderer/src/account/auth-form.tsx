import type { ComponentProps, SubmitEvent } from 'react';

interface AuthFormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: () => Promise<void>;
}

/** What is wrong stands beside the fields, not in the browser's own bubbles. */
export const AuthForm = ({ onSubmit, ...rest }: AuthFormProps) => (
  <form
    {...rest}
    noValidate
    onSubmit={(event: SubmitEvent) => {
      event.preventDefault();
      void onSubmit();
    }}
  />
);
