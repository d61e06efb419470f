/*
 * Renders the same kind of content for the previous, shown and next page, each within its own
 * contexts. Both the header strip and the grid use it with one pager, which keeps them in step.
 * Content is keyed by the first day of its page, so a slot that gets other days mounts it anew.
 */
import type { ReactNode } from 'react';
import { CalendarActiveTimesProvider, DayAxisProvider, FixedLanesProvider } from '../calendarContext';
import { type PagePlace, PagerTrack } from '../pager/PagerTrack';
import type { Pager } from '../pager/usePager';
import type { CalendarPage } from '../weekView.types';
import { useWeekViewProps } from './weekViewProps';

type Props = {
  pager: Pager;
  hasTabStops?: boolean;
  children: (page: CalendarPage, place: PagePlace) => ReactNode;
};

/** The shown page and its neighbours, side by side. Contexts give each page's content its days, spans and lanes. */
export function PagesInTrack({ pager, hasTabStops, children }: Props) {
  const { page, neighbours } = useWeekViewProps();
  const pages = [neighbours?.previous, page, neighbours?.next];
  return (
    <PagerTrack pager={pager} hasTabStops={hasTabStops}>
      {(place) => {
        // Places run from -1 to 1, indexes from 0 to 2. Without a neighbour, the slot stays empty.
        const shown = pages[place + 1];
        return (
          shown && (
            <DayAxisProvider key={shown.axis.rangeStart.getTime()} axis={shown.axis}>
              <FixedLanesProvider value={shown.lanes}>
                <CalendarActiveTimesProvider value={shown.spans}>{children(shown, place)}</CalendarActiveTimesProvider>
              </FixedLanesProvider>
            </DayAxisProvider>
          )
        );
      }}
    </PagerTrack>
  );
}
