import { mergeClasses } from '../utils/mergeClasses';

type State = { isFocused?: boolean; isInvalid?: boolean; isDisabled?: boolean; isReadOnly?: boolean };

/** Delays the look of disabled fields: forms disable theirs while saving, mostly so briefly that they would flash. */
export const DISABLED_LATER = 'web:transition web:delay-200';

/** The look of every text input's box. */
export const inputLook = ({ isFocused, isInvalid, isDisabled, isReadOnly }: State) =>
  mergeClasses(
    'h-11 rounded-md border bg-background-0 px-3 text-start font-sans text-base text-typography-900',
    'border-outline-400 outline-0 focus:border-primary-600 focus:outline-2 focus:outline-primary-200',
    isFocused && 'border-primary-600 outline-2 outline-primary-200',
    isInvalid && 'border-error-600 focus:border-error-600',
    (isDisabled || isReadOnly) && `border-outline-200 bg-background-100 ${DISABLED_LATER}`,
    isDisabled && 'text-typography-500',
  );
