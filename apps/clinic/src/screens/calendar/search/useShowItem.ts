/*
 * Brings a calendar item into view, relaxing the filters that hide it. Callers get a function for
 * rows they already have, such as search results. The hook also watches the shared workspace state
 * for an appointment focused elsewhere, reads its row, and sends it down the same path. While its
 * screen has focus, it marks the calendar as being in front.
 */
import { useValue } from '@legendapp/state/react';
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { flashCalendarBlock } from '#/records/appointments/calendarFlashes';
import { calendarWorkspace$, isCalendarInFront$ } from '#/records/treatments/workspace/calendarWorkspace';
import type { useCalendarFilters } from '../filters/useCalendarFilters';
import type { CalendarSearchRow } from './CalendarSearchRow';
import { FILTERS_CLEARED_MESSAGE, filtersHidingSearchItem } from './filtersHidingSearchItem';
import { readSearchRows } from './readSearchRows';
import { type SearchJumpTarget, searchRowTarget } from './searchRowWhen';

const logger = createLogger('CalendarSearch');

type Options = {
  narrowing: Pick<ReturnType<typeof useCalendarFilters>, 'filters' | 'setFilters' | 'itemsFilter'>;
  /** Scrolls to an item that no filter hides. */
  reveal: (target: SearchJumpTarget) => void;
};

/** Returns a function that shows an item wherever it is, also if a filter hides it. */
export const useShowItem = ({ narrowing: { filters, setFilters, itemsFilter }, reveal }: Options) => {
  const { db } = useSystem();
  const show = useCallback(
    (row: CalendarSearchRow) => {
      // No patch means that nothing hides the item, so the filters stay untouched and no message
      // appears.
      const patch = filtersHidingSearchItem(filters, row, itemsFilter);
      if (patch) {
        setFilters(patch);
        showToast({ id: 'filters-changed', text: FILTERS_CLEARED_MESSAGE[row.item_type] });
      }
      reveal(searchRowTarget(row));
    },
    [filters, setFilters, itemsFilter, reveal],
  );

  useFocusEffect(
    useCallback(() => {
      isCalendarInFront$.set(true);
      return () => isCalendarInFront$.set(false);
    }, []),
  );
  // An appointment that was pressed in the patient's page beside the calendar, or in the message that confirms it.
  const { focusedAppointmentId: id, focusedDate: date } = useValue(calendarWorkspace$);
  useEffect(() => {
    if (!id) return;
    // Cleared before the read starts: `show` changes with the filters, and would otherwise run
    // this effect again for the same appointment.
    calendarWorkspace$.assign({ focusedAppointmentId: null, focusedDate: null });
    // Without a date there is no place to scroll to, so the block is only flashed.
    if (!date) return flashCalendarBlock(id);
    // A row that is not found is passed over silently. If the read fails, the calendar still moves
    // to the given date, but the filters are not checked, as that takes the row.
    readSearchRows(db, [{ kind: 'appointment', id, is_of_named: 0 }]).then(
      ([row]) => row && show(row),
      (error: unknown) => {
        logger.error('An appointment to show cannot be read', error);
        reveal({ key: id, date, isAllDay: false });
      },
    );
  }, [id, date, db, show, reveal]);
  return show;
};
