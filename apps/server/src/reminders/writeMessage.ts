import type { StoredRow } from '@quorvelane/domain/tables';
import { type ReminderKind, writeReminder } from '@quorvelane/reminder-messages';
import type { Message } from '../outbox/outbox.ts';

export type Sender = {
  organization: StoredRow<'organizations'>;
  preferences?: StoredRow<'organization_preferences'>;
  /** The number that patients are to call. */
  phone?: string;
};

type Facts = {
  kind: ReminderKind;
  /** Where the message goes, in E.164 form. */
  to: string;
  patient: StoredRow<'patient_profiles'>;
  startsAt: string;
  now: Date;
  /** Whether the number has WhatsApp, as far as is known. */
  hasWhatsApp: boolean;
};

/** The message to be sent: by WhatsApp, or by SMS where the number has none. */
export const writeMessage = (
  { organization, preferences, phone }: Sender,
  { kind, to, patient, startsAt, now, hasWhatsApp }: Facts,
): Message & { channel: 'whatsapp' | 'sms' } => {
  const { sms, whatsapp, approved } = writeReminder({
    kind,
    clinic: {
      name: organization.name,
      phoneE164: phone,
      orgTimezone: organization.timezone,
      orgLocale: organization.locale,
      hourCycle: preferences?.hour_cycle,
    },
    patient: { firstName: patient.first_name, lastName: patient.last_name, gender: patient.gender },
    startsAt: Date.parse(startsAt),
    now: now.getTime(),
  });
  const isOnWhatsApp = whatsapp !== null && hasWhatsApp;
  const { header, body, footer } = isOnWhatsApp ? whatsapp : sms;
  return {
    channel: isOnWhatsApp ? 'whatsapp' : 'sms',
    to,
    subject: header ?? undefined,
    text: body,
    footer: footer ?? undefined,
    template: isOnWhatsApp ? approved : undefined,
    isForPatient: true,
  };
};
