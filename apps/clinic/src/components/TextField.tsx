/*
 * Puts a text input inside a `Field`, which passes down the id of its label so that the input can
 * name itself by it. An error marks the input as invalid for screen readers and changes its look,
 * while `className` is merged last. The other props are spread after the defaults, so a caller can
 * replace the ARIA ones.
 */
import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Field } from './Field';
import { inputLook } from './inputLook';

type Props = TextInputProps & { label: string; error?: string; helper?: string; ref?: Ref<TextInput> };

/** A labelled line of text; with `multiline` a box of it. */
export function TextField({ label, error, helper, className, ...props }: Props) {
  // Leaving `editable` out means enabled; an explicit `false` gives the disabled look.
  const isDisabled = props.editable === false;
  return (
    <Field label={label} error={error} helper={helper}>
      {(labelId) => (
        <TextInput
          aria-labelledby={labelId}
          aria-label={label}
          aria-invalid={Boolean(error)}
          className={mergeClasses(
            inputLook({ isInvalid: Boolean(error), isDisabled }),
            props.multiline && 'h-auto min-h-20 py-2.5',
            className,
          )}
          {...props}
        />
      )}
    </Field>
  );
}
