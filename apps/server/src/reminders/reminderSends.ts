import type { ReminderKind } from '@quorvelane/reminder-messages';
import { perStore } from '../store/perStore.ts';

export type SendStatus = 'sent' | 'failed' | 'skipped_no_consent' | 'skipped_no_mobile' | 'skipped_org_disabled';

/** What became of one message about an appointment, also of one that was not sent. */
export type ReminderSend = {
  id: number;
  organization_id: string;
  patient_profile_id: string;
  patient_appointment_id: string;
  /** The start of which the message speaks. */
  starts_at: string;
  kind: ReminderKind;
  channel: 'whatsapp' | 'sms' | null;
  status: SendStatus;
  /** Whether it arrived, which the services know only at `delivery_known_at`. */
  delivery_status: 'delivered' | 'failed' | null;
  delivery_known_at: string | null;
  created_at: string;
};

/**
 * The history of what patients were sent. It stays on the server, which reads it for each message, and gives it to
 * members page by page: on every device of a large clinic it would be 30,000 rows a year.
 */
export const reminderSendsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists reminder_sends (
      id integer primary key autoincrement,
      organization_id text not null,
      patient_profile_id text not null,
      patient_appointment_id text not null,
      starts_at text not null,
      kind text not null,
      channel text,
      status text not null,
      delivery_status text,
      delivery_known_at text,
      created_at text not null
    ) strict;
    create index if not exists reminder_sends_history on reminder_sends (organization_id, id);
    create index if not exists reminder_sends_appointment on reminder_sends (patient_appointment_id, id);
  `);
  const insert = sqlite.prepare<Omit<ReminderSend, 'id'>>(`
    insert into reminder_sends (
      organization_id, patient_profile_id, patient_appointment_id, starts_at, kind, channel, status,
      delivery_status, delivery_known_at, created_at
    ) values (
      @organization_id, @patient_profile_id, @patient_appointment_id, @starts_at, @kind, @channel, @status,
      @delivery_status, @delivery_known_at, @created_at
    )
  `);
  const selectPage = sqlite.prepare<[string, number, number], ReminderSend>(
    'select * from reminder_sends where organization_id = ? and id < ? order by id desc limit ?',
  );
  const countAll = sqlite
    .prepare<[string], number>('select count(*) from reminder_sends where organization_id = ?')
    .pluck();
  const remove = sqlite.prepare('delete from reminder_sends where organization_id = ?');

  return {
    add: (send: Omit<ReminderSend, 'id'>) => void insert.run(send),
    /** Newest first; `before` is the last id of the page before, or 0. */
    page: (organizationId: string, before: number, size: number) =>
      selectPage.all(organizationId, before || Number.MAX_SAFE_INTEGER, size),
    count: (organizationId: string): number => countAll.get(organizationId) ?? 0,
    /** For a clinic that was deleted itself. */
    forget: (organizationId: string) => void remove.run(organizationId),
  };
});
