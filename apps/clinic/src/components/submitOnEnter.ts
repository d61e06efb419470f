type BrowserKey = Partial<KeyboardEvent> & { nativeEvent: { isComposing?: boolean } };

/**
 * For `onKeyPress` of multiline fields, for which browsers don't call `onSubmitEditing`. Phones do, and their events
 * have no `key` here.
 */
export const submitOnEnter = (submit: () => void) => (event: unknown) => {
  const { key, shiftKey, nativeEvent, preventDefault } = event as BrowserKey;
  if (key !== 'Enter' || shiftKey || nativeEvent.isComposing) return;
  preventDefault?.call(event);
  submit();
};
