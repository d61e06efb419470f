import { useStore } from '@tanstack/react-form';
import type { ReactNode } from 'react';
import { Field } from '#/components/Field';
import { useFieldContext, useFormContext } from './contexts';

const messageOf = (error: unknown) => {
  const text = typeof error === 'object' && error !== null && 'message' in error ? error.message : error;
  return typeof text === 'string' ? text.trim() : '';
};

/** The first error that says something. */
export const firstErrorMessage = (errors: readonly unknown[] | undefined): string | undefined =>
  errors?.map(messageOf).find(Boolean);

/** The error to show for fields that draw their own message. */
export const touchedError = ({ isTouched, errors }: { isTouched: boolean; errors: readonly unknown[] }) =>
  isTouched ? firstErrorMessage(errors) : undefined;

/** A field shows its error once it was changed and left, and every field does once saving was tried. */
export const shouldShowError = (
  { isTouched, isBlurred }: { isTouched: boolean; isBlurred: boolean },
  submissionAttempts: number,
) => submissionAttempts > 0 || (isTouched && isBlurred);

export type ShellProps = {
  label?: string;
  helperText?: string;
  isRequired?: boolean;
  isOptional?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  messageClassName?: string;
};

type Props = ShellProps & { children: (state: { isInvalid: boolean }) => ReactNode };

/** Draws the label, error and helper text around a field's input. */
export function FieldShell({ label, helperText, isRequired, isOptional, messageClassName, children }: Props) {
  const field = useFieldContext();
  const form = useFormContext();
  const attempts = useStore(form.store, (state) => state.submissionAttempts);
  const message = firstErrorMessage(field.state.meta.errors);
  const error = shouldShowError(field.state.meta, attempts) ? message : undefined;
  return (
    <Field
      label={label}
      isOptional={isOptional}
      isNeeded={isRequired}
      error={error}
      helper={helperText}
      messageClassName={messageClassName}
    >
      {() => children({ isInvalid: error !== undefined })}
    </Field>
  );
}
