import { isolateLtr } from '@quorvelane/domain/arabic';
import { renderTemplateText } from './renderTemplateText.ts';

/** What a patient is told of an appointment: that it is near, that it was moved, that it was cancelled. */
export const REMINDER_KINDS = ['reminder', 'change_notification', 'cancellation'] as const;
export type ReminderKind = (typeof REMINDER_KINDS)[number];

type Common = {
  /** As `patientDisplayName` gives it. */
  patientName: string;
  clinicName: string;
  /** The number to call; none when the clinic gives none. */
  clinicPhoneE164?: string | null;
};
type Moment = Common & { date: string; time: string };
type NewMoment = Common & { newDate: string; newTime: string };

/** What is filled into one message, already written as text. */
export type ReminderMessageParams<Kind extends ReminderKind = ReminderKind> = {
  reminder: Moment;
  change_notification: NewMoment;
  cancellation: Moment;
}[Kind];

/** Whether a message names a number to call: WhatsApp has a template for each way. */
export type MessageVariant = 'plain' | 'with_instruction';

/** SMS and WhatsApp say the same, word for word. */
export const MESSAGE_BODIES: Record<ReminderKind, string> = {
  reminder:
    'مرحبًا {{patientName}}، هذا تذكير بموعدك في {{clinic}} يوم {{date}} الساعة {{time}}. ' +
    'إذا رغبت في تغيير الموعد أو أردت الاستفسار، {{contactInstruction}}.',
  change_notification:
    'مرحبًا {{patientName}}، تغيّر موعدك في {{clinic}}. الموعد الجديد: يوم {{date}} الساعة {{time}}. ' +
    'إذا رغبت في إلغاء الموعد أو تغييره مُجدّدًا أو أردت الاستفسار، {{contactInstruction}}.',
  cancellation:
    'مرحبًا {{patientName}}، أُلغيَ موعدك في {{clinic}} الذي كان يوم {{date}} الساعة {{time}}. ' +
    'إذا أردت الاستفسار، {{contactInstruction}}.',
};

export const contactInstruction = (clinicPhone?: string | null): string =>
  clinicPhone ? `يُرجى الاتصال بالعيادة على الرقم ${isolateLtr(clinicPhone)}` : 'يُرجى الاتصال بالعيادة';

export const variantForParams = ({ clinicPhoneE164 }: ReminderMessageParams): MessageVariant =>
  clinicPhoneE164 ? 'with_instruction' : 'plain';

const variablesOf = (params: ReminderMessageParams) => ({
  patientName: params.patientName,
  clinic: params.clinicName,
  date: 'newDate' in params ? params.newDate : params.date,
  time: 'newTime' in params ? params.newTime : params.time,
});

/** What an SMS says. */
export const renderMessageBody = <Kind extends ReminderKind>(kind: Kind, params: ReminderMessageParams<Kind>): string =>
  renderTemplateText(MESSAGE_BODIES[kind], {
    ...variablesOf(params),
    contactInstruction: contactInstruction(params.clinicPhoneE164),
  });

/** Which of the kind's two WhatsApp templates is sent, and what is filled in. */
export const whatsAppVariables = <Kind extends ReminderKind>(
  _kind: Kind,
  params: ReminderMessageParams<Kind>,
): { variant: MessageVariant; variables: Record<string, string> } => {
  const variant = variantForParams(params);
  const variables = variablesOf(params);
  return {
    variant,
    variables:
      variant === 'plain'
        ? variables
        : { ...variables, contactInstruction: contactInstruction(params.clinicPhoneE164) },
  };
};

const HONORIFICS: Readonly<Record<string, string>> = { m: 'السيد', f: 'السيدة' };

export const honorificFor = (gender?: string | null): string =>
  HONORIFICS[gender?.trim().toLowerCase() ?? ''] ?? 'السيد/ة';

export const patientDisplayName = (firstName: string, lastName?: string | null, gender?: string | null): string =>
  [honorificFor(gender), firstName, lastName].filter(Boolean).join(' ');
