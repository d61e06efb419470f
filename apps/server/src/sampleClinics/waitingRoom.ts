import type { Draft } from './draft.ts';
import { isFree, type Patient } from './patients.ts';

const TRIES = 5;

/**
 * Who comes next on a day: new patients as soon as they are known, else somebody from before. With `regularEvery` the
 * longest known is treated every so many days.
 */
export const makeWaitingRoom = (
  { random, firstDay }: Draft,
  patients: readonly Patient[],
  regularEvery = Number.POSITIVE_INFINITY,
) => {
  let met = 0;
  const [regular] = patients;
  return (day: number): Patient | undefined => {
    const isDue = day <= 0 && Number(regular?.treatments.length) < Math.floor((day - firstDay) / regularEvery);
    if (regular && isDue && isFree(regular, day)) return regular;
    while (patients[met]?.appointments.length) met += 1;
    const newcomer = patients[met];
    if (newcomer && newcomer.firstDay <= day) return newcomer;
    for (let attempt = 0; attempt < TRIES; attempt++) {
      const patient = patients[random.whole(0, met - 1)];
      if (patient && patient.lastDay >= day && isFree(patient, day)) return patient;
    }
    return undefined;
  };
};
