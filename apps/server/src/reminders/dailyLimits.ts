import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { makeTryLimit } from '../limits/tryLimit.ts';
import { perStore } from '../store/perStore.ts';
import type { SkipReason } from './reminderLog.ts';

/** A family may share a number, and have all its visits on one day. */
const PER_NUMBER = 12;
/** A clinic with fifteen chairs sends some two hundred. */
const PER_CLINIC = 3000;
const PER_YOUNG_CLINIC = 400;
const YOUNG_MS = 14 * DAY_MS;

/**
 * How many messages patients get in a day, and clinics send: anybody can open a clinic and have it write to strangers.
 * What is held back is sent later, if its appointment is still ahead by then.
 */
export const dailyLimitsOf = perStore(() => {
  const toNumber = makeTryLimit(PER_NUMBER, DAY_MS);
  const fromClinic = makeTryLimit(PER_CLINIC, DAY_MS);
  const fromYoungClinic = makeTryLimit(PER_YOUNG_CLINIC, DAY_MS);

  return {
    /** Counts a message, or says why it must wait. */
    take: ({ id, created_at }: StoredRow<'organizations'>, number: string, now: Date): SkipReason | undefined => {
      const isYoung = now.getTime() - Date.parse(created_at ?? '') < YOUNG_MS;
      if (toNumber.take(number)) return 'skipped_number_limit';
      if (!(isYoung ? fromYoungClinic : fromClinic).take(id)) return undefined;
      toNumber.giveBack(number);
      return 'skipped_clinic_limit';
    },
  };
});
