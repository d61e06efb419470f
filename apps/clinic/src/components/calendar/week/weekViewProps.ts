import { createContext, useContext } from 'react';
import type { WeekViewProps } from '../weekView.types';

const WeekViewPropsContext = createContext<WeekViewProps | null>(null);
export const WeekViewPropsProvider = WeekViewPropsContext.Provider;

/** Renders the caller whenever the calendar's owner renders, so only the frame may use it, not each block. */
export const useWeekViewProps = () => {
  const props = useContext(WeekViewPropsContext);
  if (!props) throw new Error('useWeekViewProps must be used within a WeekView');
  return props;
};
