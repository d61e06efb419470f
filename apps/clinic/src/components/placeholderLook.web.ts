import type { TextInputProps } from 'react-native';

/** The browser knows the colour itself: to look it up would make it measure the page for each field of a form. */
export const placeholderLook: TextInputProps = { placeholderTextColor: 'var(--color-typography-500)' };
