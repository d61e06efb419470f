import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { today$ } from '#/library/locale/deviceLocale';
import { Temporal } from '#/utils/plainDates';

/** Today's date. It changes at midnight, for screens that stay open over night. */
export const useToday = () => {
  const today = useValue(today$);
  return useMemo(() => Temporal.PlainDate.from(today), [today]);
};
