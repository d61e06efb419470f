import type { TextInputProps } from 'react-native';

/**
 * A click sets the cursor after the focus, so a timer selects the text, as react-native-web does by `selectTextOnFocus`.
 * But on a busy page the first keys come before any timer, and the next one would replace what they typed: here the
 * text is selected before the first key at the latest.
 */
export const selectOnFocus = (onFocus?: TextInputProps['onFocus']): TextInputProps => ({
  onFocus: (event) => {
    const field = event.target as unknown as HTMLInputElement;
    const select = () => {
      clearTimeout(timer);
      field.removeEventListener('keydown', select);
      if (document.activeElement === field) field.select();
    };
    const timer = setTimeout(select);
    field.addEventListener('keydown', select);
    onFocus?.(event);
  },
});
