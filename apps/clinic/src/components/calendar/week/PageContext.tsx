import type { ReactNode } from 'react';
import { CalendarActiveTimesProvider, DayAxisProvider } from '../calendarContext';
import type { CalendarPage } from '../weekView.types';

/** Lets everything on a page know its days and what lies in them. */
export const PageContext = ({ axis, spans, children }: CalendarPage & { children: ReactNode }) => (
  <DayAxisProvider axis={axis}>
    <CalendarActiveTimesProvider value={spans}>{children}</CalendarActiveTimesProvider>
  </DayAxisProvider>
);
