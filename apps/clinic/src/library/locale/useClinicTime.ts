import { useLayoutEffect, useState } from 'react';
import { followClinic, timeZone$ } from './deviceLocale';

/**
 * Makes local time that of the open clinic. False only at the first start abroad, until that has been done: screens
 * that were drawn before would keep the device's days.
 */
export const useClinicTime = (timeZone: string | null): boolean => {
  const [isKnown, setIsKnown] = useState(() => timeZone === null || timeZone === timeZone$.peek());
  useLayoutEffect(() => {
    void followClinic(timeZone).then(() => setIsKnown(true));
  }, [timeZone]);
  return isKnown;
};
