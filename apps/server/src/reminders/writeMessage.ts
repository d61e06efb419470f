import type { StoredRow } from '@quorvelane/domain/tables';
import {
  formatAppointmentForMessage,
  patientDisplayName,
  type ReminderKind,
  type ReminderMessageParams,
  renderMessageBody,
  renderTemplate,
  snapshotTemplate,
  WHATSAPP_TEMPLATE_NAMES,
  whatsAppVariables,
} from '@quorvelane/reminder-messages';
import { nameInMessage } from '../outbox/nameInMessage.ts';
import type { Message } from '../outbox/outbox.ts';
import { hasWhatsApp } from '../outbox/patientServices.ts';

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
};

/** The message as the patient reads it: by WhatsApp, or by SMS where the number has none. */
export const writeMessage = (
  { organization, preferences, phone }: Sender,
  { kind, to, patient, startsAt, now }: Facts,
): Message & { channel: 'whatsapp' | 'sms' } => {
  const { date, time } = formatAppointmentForMessage({
    startsAt: Date.parse(startsAt),
    now: now.getTime(),
    orgTimezone: organization.timezone,
    orgLocale: organization.locale,
    hourCycle: preferences?.hour_cycle,
  });
  const facts: ReminderMessageParams = {
    patientName: nameInMessage(patientDisplayName(patient.first_name ?? '', patient.last_name, patient.gender)),
    clinicName: nameInMessage(organization.name ?? '') || 'عيادتك',
    clinicPhoneE164: phone,
    ...(kind === 'change_notification' ? { newDate: date, newTime: time } : { date, time }),
  };
  const sms = { channel: 'sms', to, text: renderMessageBody(kind, facts), isForPatient: true } as const;
  if (!hasWhatsApp(to)) return sms;
  const { variant, variables } = whatsAppVariables(kind, facts);
  const template = snapshotTemplate(WHATSAPP_TEMPLATE_NAMES[variant][kind], 'ar');
  if (!template) return sms;
  const { header, body, footer } = renderTemplate(template, variables);
  return { ...sms, channel: 'whatsapp', subject: header ?? undefined, text: body, footer: footer ?? undefined };
};
