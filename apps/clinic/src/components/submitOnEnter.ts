type BrowserKey = Partial<KeyboardEvent> & { nativeEvent: { isComposing?: boolean } };

/**
 * For `onKeyPress` of fields with several lines, where browsers report no submitting. Phones do, and their keys have no
 * name here.
 */
export const submitOnEnter = (submit: () => void) => (event: unknown) => {
  const { key, shiftKey, nativeEvent, preventDefault } = event as BrowserKey;
  if (key !== 'Enter' || shiftKey || nativeEvent.isComposing) return;
  preventDefault?.call(event);
  submit();
};
