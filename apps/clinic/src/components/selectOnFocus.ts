import type { TextInputProps } from 'react-native';

/** Props of a text field whose text is selected with the focus, so that what is typed takes its place. */
export const selectOnFocus = (onFocus?: TextInputProps['onFocus']): TextInputProps => ({
  selectTextOnFocus: true,
  onFocus,
});
