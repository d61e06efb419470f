/*
 * Plans the visits of one treatment. Beginning with a slot that is already booked, `planVisits`
 * books each following one in the doctor's diary, on days when the patient is free, until enough
 * are kept or no slot is found. The result can thus hold more visits than the service needs, or
 * fewer.
 */
import type { Service } from './content/services.ts';
import type { Diary, Slot } from './diary.ts';
import type { Draft } from './draft.ts';
import { isFree, type Patient } from './patients.ts';

export type PlannedVisit = { slot: Slot; bookedAt: string; isMissed: boolean };

const MISSED_SHARE = 0.07;

/** Some days before, but not before the patient was known. */
export const bookingTime = ({ calendar, random }: Draft, { createdAt }: Patient, day: number): string => {
  const at = calendar.past(day - random.whole(1, 9), random.whole(10 * 60, 19 * 60));
  return at > createdAt ? at : createdAt;
};

/** The first visit and those that follow, with the ones that are missed and made up for. */
export const planVisits = (
  draft: Draft,
  { minutes, visits = 1, daysBetween = [5, 12] }: Service,
  { patient, diary, first }: { patient: Patient; diary: Diary; first: Slot },
): PlannedVisit[] => {
  const { calendar, random } = draft;
  const planned: PlannedVisit[] = [];
  let bookedAt = bookingTime(draft, patient, first.day);
  let slot: Slot | undefined = first;
  for (let kept = 0; slot; ) {
    // The first visit is never missed, so a plan has at least one kept visit.
    const isMissed = kept > 0 && random.chance(MISSED_SHARE);
    planned.push({ slot, bookedAt, isMissed });
    if (!isMissed) kept += 1;
    if (kept === visits) break;
    bookedAt = calendar.past(slot.day, slot.minute + minutes);
    // A missed visit is made up for within one to five days instead of the usual pause.
    const pause = isMissed ? random.whole(1, 5) : random.whole(...daysBetween);
    slot = diary.bookFrom(slot.day + pause, minutes, (day) => isFree(patient, day));
  }
  return planned;
};
