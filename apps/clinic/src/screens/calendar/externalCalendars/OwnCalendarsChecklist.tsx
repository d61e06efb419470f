/*
 * Draws the calendars as checkboxes in a wrapping row and reports a press by id alone; the caller
 * keeps the hidden list and passes it back.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { CalendarCheckbox } from './CalendarCheckbox';
import type { OwnExternalCalendar } from './useOwnExternalCalendars';

/**
 * Stands in for an empty name as well as a null one.
 */
export const NAMELESS_CALENDAR = 'تقويم بدون اسم';

type Props = {
  calendars: readonly OwnExternalCalendar[];
  /**
   * An id that matches no calendar has no effect here.
   */
  hiddenIds: readonly string[];
  onToggle: (id: string) => void;
  /**
   * Applies to the user's own calendars only; children set their own width.
   */
  columns?: 1 | 2;
  /** Further calendars, in the same rows. */
  children?: ReactNode;
};

/** The user's own external calendars as checkboxes; the shown ones are ticked. */
export const OwnCalendarsChecklist = ({ calendars, hiddenIds, onToggle, columns = 2, children }: Props) => (
  <View className="flex-row flex-wrap">
    {calendars.map(({ id, name, color }) => (
      <CalendarCheckbox
        key={id}
        label={name || NAMELESS_CALENDAR}
        colors={[color]}
        isChecked={!hiddenIds.includes(id)}
        onChange={() => onToggle(id)}
        testID={`own-calendar-${id}`}
        className={columns === 2 ? 'w-1/2' : 'w-full'}
      />
    ))}
    {children}
  </View>
);
