import type { TextInputProps } from 'react-native';

/** The colour of a field's placeholder. */
export const placeholderLook: TextInputProps = { placeholderTextColorClassName: 'accent-typography-500' };
