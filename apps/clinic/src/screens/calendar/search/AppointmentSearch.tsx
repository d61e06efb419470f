/*
 * Shows a button that opens the calendar's search in a layer, and hands the chosen row to its
 * owner. Whether the layer is open is the only state here; the typed text and the results belong
 * to the panel inside. A press on the button or one of the hotkeys opens the layer, and closing it
 * or choosing a result ends it.
 */
import Search from 'lucide-react-native/icons/search';
import { useCallback, useRef, useState } from 'react';
import { Pressable, type View } from 'react-native';
import { Icon } from '#/components/Icon';
import { IconButton } from '#/components/IconButton';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import type { KeyPress } from '#/device/keyboard';
import { useHotkeys } from '#/library/hotkeys/useHotkeys';
import { AppointmentSearchPanel } from './AppointmentSearchPanel';
import type { CalendarSearchRow } from './CalendarSearchRow';

const LABEL = 'البحث في المواعيد والمهام';

type Props = {
  /** "box" looks like a search field, where there is room for one. */
  variant?: 'box' | 'icon';
  onSelect: (row: CalendarSearchRow) => void;
  hotkeysEnabled?: boolean;
};

/** Searches all items of the calendar, whatever its filters. */
export function AppointmentSearch({ variant = 'icon', onSelect, hotkeysEnabled = true }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // The layer moves focus to the field when it opens and back to this button when it closes.
  const trigger = useRef<View>(null);
  const field = useRef<{ focus: () => void }>(null);

  const open = () => setIsOpen(true);
  const openByKey = (press: KeyPress) => {
    // Keeps the browser from acting on the key as well, such as opening its own search for Mod+F.
    press.preventDefault();
    open();
  };
  // The hotkeys are off while the search is open, so that "/" can be typed into the field.
  useHotkeys(
    [
      { hotkey: 'Mod+K', callback: openByKey },
      // The browser's own search would also count what lies on the weeks beside this one, out of sight.
      { hotkey: 'Mod+F', callback: openByKey },
      { hotkey: '/', callback: openByKey },
    ],
    { enabled: hotkeysEnabled && !isOpen },
  );
  // Keeps its identity while onSelect does, because the panel's row renderer depends on it and a
  // new one would render the listed results again.
  const select = useCallback(
    (row: CalendarSearchRow) => {
      setIsOpen(false);
      onSelect(row);
    },
    [onSelect],
  );

  // Shared by both variants, so that the ref for returning focus, the state for screen readers and
  // the test ID are the same whichever is shown.
  const button = {
    ref: trigger,
    onPress: open,
    'aria-expanded': isOpen,
    'aria-haspopup': 'dialog',
    testID: 'appointments-search-trigger',
  } as const;
  return (
    <>
      {variant === 'box' ? (
        <Pressable
          {...button}
          role="button"
          aria-label={LABEL}
          className="h-9 min-w-40 flex-row items-center gap-2 rounded-md bg-background-100 px-3 active:bg-background-200 web:hover:bg-background-200"
        >
          <Icon as={Search} className="size-5 text-typography-500" />
          <Text className="text-typography-500">بحث</Text>
        </Pressable>
      ) : (
        <IconButton {...button} icon={Search} label={LABEL} look="outline" />
      )}
      <ResponsiveLayer
        title={LABEL}
        size="lg"
        useScrollView={false}
        nativeMinHeightShare={0.85}
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        initialFocusRef={field}
        finalFocusRef={trigger}
      >
        <AppointmentSearchPanel focusRef={field} onSelect={select} />
      </ResponsiveLayer>
    </>
  );
}
