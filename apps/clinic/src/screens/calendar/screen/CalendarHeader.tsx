/*
 * Arranges the date bar, the search and the filters in two rows, by the kind of device and the
 * measured width of the bar itself. Both filter controls work on the one state in `narrowing`, so
 * a change in either shows in the other. The search sits in the first row, or on mobile at the end
 * of the second.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useMeasured } from '#/components/useMeasured';
import { useIsMobile } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { CustomDatePicker } from '../dateBar/CustomDatePicker';
import type { DateBarProps } from '../dateBar/DateBarProps';
import { AppointmentQuickFilters } from '../filters/AppointmentQuickFilters';
import { Filters } from '../filters/Filters';
import type { useCalendarFilters } from '../filters/useCalendarFilters';
import { AppointmentSearch } from '../search/AppointmentSearch';
import type { CalendarSearchRow } from '../search/CalendarSearchRow';

/** Below this width, as beside a panel, the date is shorter and the search is only an icon. */
const ALL_WORDS_FROM = 1000;

type Props = {
  dateBar: Omit<DateBarProps, 'children'>;
  narrowing: ReturnType<typeof useCalendarFilters>;
  /** Shows a search result. */
  showFound: (row: CalendarSearchRow) => void;
  /** Further buttons in the first row. */
  children: ReactNode;
};

/** The bars above the calendar: the shown days, the search and the filters. */
export function CalendarHeader({ dateBar, narrowing, showFound, children }: Props) {
  const { filters, setFilters, visibility, setVisibility } = narrowing;
  const isMobile = useIsMobile();
  // The width is 0 until it is measured, so the first render has the narrow form. It is the bar's
  // own width, which a panel beside it reduces although the window stays the same.
  const { width = 0, measured } = useMeasured('width');
  const shown = { calendarVisibility: visibility, onCalendarVisibilityChange: setVisibility };
  // A width of 999 is narrow, 1000 is not.
  const isNarrow = width < ALL_WORDS_FROM;
  // Created once here and placed in just one of the two rows, depending on `isMobile`.
  const search = <AppointmentSearch variant={isNarrow ? 'icon' : 'box'} onSelect={showFound} />;
  return (
    <View
      {...measured}
      className={mergeClasses('pb-2.5', isMobile && 'z-10 gap-2 bg-background-0 pt-2.5 pb-2 shadow-sm')}
    >
      <View className={mergeClasses('flex-row items-center gap-2 px-edge', !isMobile && 'min-h-14')}>
        <CustomDatePicker {...dateBar} isNarrow={isNarrow}>
          {!isMobile && search}
          <Filters values={filters} onChange={setFilters} {...shown} />
          {children}
        </CustomDatePicker>
      </View>
      <View className="flex-row items-center" testID="appointments-quick-filters-row">
        <View className="min-w-0 flex-1">
          <AppointmentQuickFilters filters={filters} setFilters={setFilters} {...shown} />
        </View>
        {isMobile && <View className="ps-2 pe-edge">{search}</View>}
      </View>
    </View>
  );
}
