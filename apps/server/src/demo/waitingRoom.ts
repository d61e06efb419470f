import type { Draft } from './draft.ts';
import { isFree, type Patient } from './patients.ts';

const TRIES = 5;

/** Who comes next on a day: new patients as soon as they are known, else somebody from before. */
export const makeWaitingRoom = ({ random }: Draft, patients: readonly Patient[]) => {
  let met = 0;
  return (day: number): Patient | undefined => {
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
