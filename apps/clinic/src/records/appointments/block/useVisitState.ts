import { useValue } from '@legendapp/state/react';
import { createContext, useContext } from 'react';
import { minute$ } from '#/library/locale/deviceLocale';
import type { CalendarItemMeta } from './calendarItem';
import { visitStateOf } from './visitState';

/** Whether the clinic records today who has come: only then a patient can be late. */
export const ArrivalsNotedContext = createContext(false);

export const useVisitState = (meta: CalendarItemMeta = {}, stateOf = visitStateOf) => {
  const areArrivalsNoted = useContext(ArrivalsNotedContext);
  return useValue(() => stateOf(meta, new Date(minute$.get()), areArrivalsNoted));
};
