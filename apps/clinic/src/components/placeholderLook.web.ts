import type { TextInputProps } from 'react-native';

/**
 * A browser knows the colour from its CSS: resolving it in JavaScript would force a layout for each field of a form.
 */
export const placeholderLook: TextInputProps = { placeholderTextColor: 'var(--color-typography-500)' };
