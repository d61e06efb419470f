import { useRef } from 'react';
import { useHotkey } from '#/library/hotkeys/useHotkeys';

/** For the search field of a list: Ctrl+F leads there. */
export const useSearchField = () => {
  const field = useRef<{ focus: () => void }>(null);
  useHotkey('Mod+F', (press) => {
    press.preventDefault();
    field.current?.focus();
  });
  return field;
};
