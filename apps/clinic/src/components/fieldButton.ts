import type { KeyPress } from '#/device/keyboard';

/**
 * For a button that belongs to a field, as its calendar does. Tab leads past it, from one field to the next: whoever
 * types without looking would press it by a space.
 */
export const fieldButton = { tabIndex: -1, 'aria-keyshortcuts': 'Alt+ArrowDown' } as const;

/**
 * For the view around the field: there, Alt+ArrowDown presses the button, unless that is disabled.
 *
 *     <View {...fieldButtonKeys(open)}>
 *       <TextInput />
 *       <Button {...fieldButton} onPress={open} />
 *     </View>
 */
export const fieldButtonKeys = (press: () => void, isDisabled = false) => ({
  // In the capture phase, since text fields stop the event.
  onKeyDownCapture: (event: KeyPress) => {
    if (isDisabled || !event.altKey || event.key !== 'ArrowDown') return;
    event.preventDefault();
    press();
  },
});
