import { nameInMessage } from '@quorvelane/domain/nameInMessage';
import { patientDisplayName, type ReminderKind, renderMessageBody, whatsAppVariables } from './messages.ts';
import { renderTemplate, snapshotTemplate, type TemplateContent, WHATSAPP_TEMPLATE_NAMES } from './templates.ts';
import { type ClinicClock, formatAppointmentForMessage } from './times.ts';

const NAMELESS_CLINIC = 'عيادتك';

type Facts = {
  kind: ReminderKind;
  clinic: ClinicClock & {
    name: string | null;
    /** The number that patients are to call, only a verified one. */
    phoneE164?: string | null;
  };
  patient: { firstName: string | null; lastName: string | null; gender: string | null };
  startsAt: number;
  now: number;
};

/** One of the WhatsApp templates that are approved now. */
export type KindTemplate = TemplateContent & { kind: ReminderKind };

/** What WhatsApp is told in the place of a text: the name of an approved one, and what is filled in. */
type ApprovedTemplate = { name: string; language: string; values: Record<string, string> };

/**
 * A message as its patient reads it on either channel. The server sends it, and the clinic's settings show it: whatever
 * is done to a name happens here, so that nobody sees a preview of something else. WhatsApp is null without a template.
 */
export const writeReminder = (
  { kind, clinic, patient, startsAt, now }: Facts,
  templates: readonly KindTemplate[] = [],
): { sms: TemplateContent; whatsapp: TemplateContent | null; approved: ApprovedTemplate } => {
  const { date, time } = formatAppointmentForMessage({ ...clinic, startsAt, now });
  const params = {
    patientName: nameInMessage(patientDisplayName(patient.firstName ?? '', patient.lastName, patient.gender)),
    clinicName: nameInMessage(clinic.name ?? '') || NAMELESS_CLINIC,
    clinicPhoneE164: clinic.phoneE164,
    ...(kind === 'change_notification' ? { newDate: date, newTime: time } : { date, time }),
  };
  const { variant, variables } = whatsAppVariables(kind, params);
  const approved = { name: WHATSAPP_TEMPLATE_NAMES[variant][kind], language: 'ar', values: variables };
  const template = templates.find((known) => known.kind === kind) ?? snapshotTemplate(approved.name, approved.language);
  return {
    sms: { body: renderMessageBody(kind, params) },
    whatsapp: template ? renderTemplate(template, variables) : null,
    approved,
  };
};
