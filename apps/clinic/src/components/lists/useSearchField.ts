import { useRef } from 'react';
import { useHotkey } from '#/library/hotkeys/useHotkeys';

/** The ref of a list's search field, which Ctrl+F focuses. */
export const useSearchField = () => {
  const field = useRef<{ focus: () => void }>(null);
  useHotkey('Mod+F', (press) => {
    press.preventDefault();
    field.current?.focus();
  });
  return field;
};
