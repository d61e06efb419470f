import type { ReminderKind } from '@quorvelane/reminder-messages';
import { perStore } from '../store/perStore.ts';

export type SkipReason =
  | 'skipped_no_consent'
  | 'skipped_no_mobile'
  | 'skipped_org_disabled'
  | 'skipped_closed'
  | 'skipped_put_back'
  | 'skipped_number_limit'
  | 'skipped_clinic_limit';

/** What became of one message about an appointment, also of one that was not sent. */
export type ReminderEntry = {
  id: number;
  organization_id: string;
  patient_profile_id: string;
  patient_appointment_id: string;
  /** The start of which the message speaks. */
  starts_at: string;
  kind: ReminderKind;
  /** 1 for a message after which this start needs no reminder any more. */
  reminds: 0 | 1;
  status: 'sent' | 'failed' | SkipReason;
  channel: 'whatsapp' | 'sms' | null;
  /** Whether it arrived, if the service says so; the demonstration's only at `delivery_known_at`. */
  delivery_status: 'delivered' | 'failed' | null;
  delivery_known_at: string | null;
  created_at: string;
};

const HELD_BACK: ReadonlySet<ReminderEntry['status'] | undefined> = new Set([
  'skipped_number_limit',
  'skipped_clinic_limit',
  'skipped_closed',
  'skipped_put_back',
]);

/**
 * Whether a message only waits: for a day with room for it, for the clinic to open a closed time again, or for devices
 * that know whether the server was still there to send it (see `formerServerOf`).
 */
export const isHeldBack = (status: ReminderEntry['status'] | undefined): boolean => HELD_BACK.has(status);

/** Whether the patient may have read it: what counts as failed has arrived all the same if its service answered late. */
export const mayBeKnown = ({ status }: ReminderEntry): boolean => status === 'sent' || status === 'failed';

const FORGOTTEN_AT_ONCE = 100;

/**
 * What patients were told of their appointments, and why some were not. It stays on the server, which reads it before
 * each message, and gives it to members page by page: on the devices of a large clinic it would be 30,000 rows a year.
 */
export const reminderLog = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<Omit<ReminderEntry, 'id'>>(`
    insert into reminder_log (
      organization_id, patient_profile_id, patient_appointment_id, starts_at, kind, reminds, status, channel,
      delivery_status, delivery_known_at, created_at
    ) values (
      @organization_id, @patient_profile_id, @patient_appointment_id, @starts_at, @kind, @reminds, @status, @channel,
      @delivery_status, @delivery_known_at, @created_at
    )
  `);
  const selectAbout = sqlite.prepare<[string, string], ReminderEntry>(
    'select * from reminder_log where patient_appointment_id = ? and patient_profile_id = ? order by id desc',
  );
  const selectPage = sqlite.prepare<[string, number, number], ReminderEntry>(
    'select * from reminder_log where organization_id = ? and id < ? order by id desc limit ?',
  );
  const countAll = sqlite
    .prepare<[string], number>('select count(*) from reminder_log where organization_id = ?')
    .pluck();
  const removeSome = sqlite.prepare(
    `delete from reminder_log where id in (
       select id from reminder_log where organization_id = ? limit ${FORGOTTEN_AT_ONCE}
     )`,
  );

  return {
    add: (entry: Omit<ReminderEntry, 'id'>) => void insert.run(entry),
    /** The entries about one appointment of one patient, newest first. */
    about: (appointmentId: string, patientId: string) => selectAbout.all(appointmentId, patientId),
    /** Newest first; `before` is the last id of the page before, or 0. */
    page: (organizationId: string, before: number, size: number) =>
      selectPage.all(organizationId, before || Number.MAX_SAFE_INTEGER, size),
    count: (organizationId: string): number => countAll.get(organizationId) ?? 0,
    /** Deletes a few entries of a deleted clinic; false when nothing was left. */
    forgetSome: (organizationId: string): boolean => removeSome.run(organizationId).changes > 0,
  };
});
