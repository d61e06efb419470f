import { createContext, useContext } from 'react';
import type { WeekViewProps } from '../weekView.types';

const WeekViewPropsContext = createContext<WeekViewProps | null>(null);
export const WeekViewPropsProvider = WeekViewPropsContext.Provider;

/** Draws anew whoever asks, each time that the caller draws: only the frame does. */
export const useWeekViewProps = () => {
  const props = useContext(WeekViewPropsContext);
  if (!props) throw new Error('useWeekViewProps must be used within a WeekView');
  return props;
};
