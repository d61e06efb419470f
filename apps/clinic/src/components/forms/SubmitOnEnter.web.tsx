import type { KeyboardEvent } from 'react';
import type { SubmitOnEnterProps } from './SubmitOnEnter.types';

const LINE = 'input:not([role="combobox"], [role="searchbox"], [aria-expanded="true"], [readonly])';
/** Safari reports the end of a composition before the key that ended it. */
const COMPOSING = 229;

/** Wraps a form, so that Enter in a single-line input does what the form's main button does. */
export const SubmitOnEnter = ({ onSubmit, children }: SubmitOnEnterProps) => {
  const submit = (event: KeyboardEvent<HTMLElement>) => {
    const field = event.target as HTMLElement;
    // React also bubbles events here from layers that a field has opened, though the DOM has them elsewhere. And a part
    // of the form may have a `SubmitOnEnter` of its own.
    const isOwnLine = field.matches(LINE) && field.closest('[data-enter]') === event.currentTarget;
    if (event.key !== 'Enter' || !isOwnLine) return;
    if (event.nativeEvent.isComposing || event.keyCode === COMPOSING) return;
    event.preventDefault();
    // A second press must not save again while the layer leaves.
    if (event.repeat || field.closest('[data-state="closed"]')) return;
    // On blur, a field passes on what was typed into it.
    field.blur();
    onSubmit();
    field.focus();
  };
  return (
    // In the capture phase, since text fields stop the event.
    <div role="presentation" data-enter className="contents" onKeyDownCapture={submit}>
      {children}
    </div>
  );
};
