import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

type Options = {
  userId: string;
  /** Whether calendars that are linked later are shared. */
  futureCalendars: boolean;
  /** Whether each calendar is shared, by its id. */
  calendarVisibility: Readonly<Record<string, boolean | undefined>>;
  ownCalendarIds: readonly string[];
  hasExistingPreferences: boolean;
  /** Whether the user's other clinics see when they work here. Undefined leaves the stored setting unchanged. */
  shareAvailabilityAcrossOrgs?: boolean;
  hasExistingAvailabilitySharing: boolean;
};

const visibilityOf = (isShared: boolean | undefined) => (isShared ? 'team' : 'private');

/** Stores the settings of what colleagues see of a user's time. */
export const submitCalendarSharing = (db: Kysely<ClinicDatabase>, options: Options): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const { userId, shareAvailabilityAcrossOrgs: sharesHours } = options;
    const now = new Date().toISOString();
    const save = async (
      table: 'user_preferences' | 'member_availability_sharing',
      isThere: boolean,
      values: { default_calendar_visibility: string } | { enabled: number },
    ) => {
      if (isThere) {
        const changed = { ...values, updated_at: now };
        await tx.updateTable(table).set(changed).where('user_id', '=', userId).execute();
      } else {
        const row = { ...values, id: createId(), user_id: userId, created_at: now, updated_at: now };
        await tx.insertInto(table).values(row).execute();
      }
    };

    await save('user_preferences', options.hasExistingPreferences, {
      default_calendar_visibility: visibilityOf(options.futureCalendars),
    });
    if (sharesHours !== undefined) {
      await save('member_availability_sharing', options.hasExistingAvailabilitySharing, {
        enabled: Number(sharesHours),
      });
    }
    for (const id of options.ownCalendarIds) {
      await tx
        .updateTable('user_external_calendars')
        .set({ visibility: visibilityOf(options.calendarVisibility[id]), updated_at: now })
        .where('id', '=', id)
        .execute();
    }
  });
