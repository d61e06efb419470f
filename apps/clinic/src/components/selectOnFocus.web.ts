import type { TextInputProps } from 'react-native';

/**
 * A click sets the cursor after the focus, so a timer selects the text, as react-native-web does by `selectTextOnFocus`.
 * But on a busy page the first keys come before any timer, and the next one would replace what they typed. So the first
 * key selects what isn't selected yet; that may also be a text that the form has filled in since.
 */
export const selectOnFocus = (onFocus?: TextInputProps['onFocus']): TextInputProps => ({
  onFocus: (event) => {
    const field = event.target as unknown as HTMLInputElement;
    let selected: string | undefined;
    const select = () => {
      if (document.activeElement !== field || field.value === selected) return;
      selected = field.value;
      field.select();
    };
    const timer = setTimeout(select);
    const startTyping = () => {
      clearTimeout(timer);
      select();
    };
    field.addEventListener('keydown', startTyping, { once: true });
    // What came without a key, as by the mouse's "paste" or dictation, is typed on.
    for (const end of ['input', 'blur'])
      field.addEventListener(end, () => field.removeEventListener('keydown', startTyping), { once: true });
    onFocus?.(event);
  },
});
