/*
 * Shows a clinic the history of its reminder messages and previews of its WhatsApp templates. Both
 * queries need the right to view the organization's settings, and neither writes anything. The
 * history is read from the log page by page: the caller sends nextPage back as the next cursor,
 * and patient names are left out for readers without the right to them.
 */
import {
  type KindTemplate,
  REMINDER_KINDS,
  snapshotTemplate,
  WHATSAPP_TEMPLATE_NAMES,
} from '@quorvelane/reminder-messages';
import { z } from 'zod';
import { fullName } from '../audit/relatedNames.ts';
import { canRemind } from '../reminders/keepReminders.ts';
import { reminderLog } from '../reminders/reminderLog.ts';
import { member, router } from './base.ts';

/** One message of the history, as the clinic's page lists it. */
export type ReminderSendEntry = {
  id: string;
  status: string;
  /**
   * Also null while the time at which the outcome becomes known still lies ahead.
   */
  deliveryStatus: string | null;
  kind: string;
  channel: string | null;
  createdAt: Date;
  /** Null for members who may not see patients, and for a patient who was deleted. */
  patientName: string | null;
};

export type ReminderSendsPage = {
  rows: ReminderSendEntry[];
  /**
   * The id of the last row shown, or null on the last page. Being an id and not an offset, it
   * still points to the same place after new messages are added.
   */
  nextPage: number | null;
  totalCount: number;
  /** False where no message reaches patients, whatever the clinic has chosen. */
  isSending: boolean;
};

const LARGEST_PAGE = 200;

export const appointmentRemindersRouter = router({
  opsView: member('organization_settings.view')
    .input(z.object({ cursor: z.number().int().min(0), pageSize: z.number().int().min(1).max(LARGEST_PAGE) }))
    .query(({ ctx: { services, member: reader }, input }): ReminderSendsPage => {
      const { organizationId, cursor, pageSize } = input;
      // Times in this format sort as text in the order of time, so they can be compared as strings
      // below. One value serves all rows of the page.
      const now = new Date().toISOString();
      const sends = reminderLog(services.store);
      const seesPatients = reader.may('patients.view');
      // One row more than is shown tells whether a next page exists.
      const found = sends.page(organizationId, cursor, pageSize + 1);
      // With a page size of 2, three rows found means that two are shown and a next page exists;
      // with two found, nextPage is null.
      const shown = found.slice(0, pageSize);
      return {
        rows: shown.map((send) => ({
          id: String(send.id),
          status: send.status,
          deliveryStatus: (send.delivery_known_at ?? '') <= now ? send.delivery_status : null,
          kind: send.kind,
          channel: send.channel,
          createdAt: new Date(send.created_at),
          patientName: seesPatients ? fullName(services.rows.read('patient_profiles', send.patient_profile_id)) : null,
        })),
        nextPage: found.length > pageSize ? (shown.at(-1)?.id ?? null) : null,
        totalCount: sends.count(organizationId),
        isSending: canRemind(services),
      };
    }),

  previewTemplates: member('organization_settings.view')
    .input(z.object({ withContactInstruction: z.boolean() }))
    .query(({ input }): { templates: KindTemplate[] } => {
      const names = WHATSAPP_TEMPLATE_NAMES[input.withContactInstruction ? 'with_instruction' : 'plain'];
      return {
        templates: REMINDER_KINDS.flatMap((kind) => {
          const template = snapshotTemplate(names[kind], 'ar');
          // A kind without a template is left out of the list instead of failing the whole
          // preview.
          return template ? [{ kind, ...template }] : [];
        }),
      };
    }),
});
