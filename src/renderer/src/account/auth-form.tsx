import type { ComponentProps, SubmitEvent } from 'react';

interface AuthFormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: () => Promise<void>;
}

/** A form without the browser's own validation messages: errors are shown beside the fields. */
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
