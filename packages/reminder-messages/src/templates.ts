import {
  contactInstruction,
  MESSAGE_BODIES,
  type MessageVariant,
  REMINDER_KINDS,
  type ReminderKind,
} from './messages.ts';
import { renderTemplateText } from './renderTemplateText.ts';

export { renderTemplateText, templatePlaceholders } from './renderTemplateText.ts';

/** The texts of a WhatsApp template; any of them may have placeholders. */
export type TemplateContent = { header?: string | null; body: string; footer?: string | null };

/** WhatsApp sends a business's first word only from templates that it has approved, by these names. */
export const WHATSAPP_TEMPLATE_NAMES: Record<MessageVariant, Record<ReminderKind, string>> = {
  plain: {
    reminder: 'quorvelane_appointment_reminders',
    change_notification: 'quorvelane_appointment_change',
    cancellation: 'quorvelane_appointment_cancelation',
  },
  with_instruction: {
    reminder: 'quorvelane_appointment_reminders_with_instructions',
    change_notification: 'quorvelane_appointment_change_with_instructions',
    cancellation: 'quorvelane_appointment_cancelation_with_instructions',
  },
};

const HEADERS: Record<ReminderKind, string> = {
  reminder: 'تذكير بموعدك',
  change_notification: 'تغيير موعدك',
  cancellation: 'إلغاء موعدك',
};

const contentOf = (variant: MessageVariant, kind: ReminderKind): TemplateContent => ({
  header: HEADERS[kind],
  body:
    variant === 'plain'
      ? renderTemplateText(MESSAGE_BODIES[kind], { contactInstruction: contactInstruction() })
      : MESSAGE_BODIES[kind],
  footer: '{{clinic}}',
});

/** The approved templates by name and language, for when WhatsApp's own can't be asked. */
export const APPROVED_TEMPLATE_SNAPSHOT: Readonly<Record<string, Readonly<Record<string, TemplateContent>>>> =
  Object.fromEntries(
    (['plain', 'with_instruction'] as const).flatMap((variant) =>
      REMINDER_KINDS.map((kind) => [WHATSAPP_TEMPLATE_NAMES[variant][kind], { ar: contentOf(variant, kind) }]),
    ),
  );

export const snapshotTemplate = (name: string, language: string): TemplateContent | undefined =>
  APPROVED_TEMPLATE_SNAPSHOT[name]?.[language];

/** The template as its reader sees it. */
export const renderTemplate = (
  { header, body, footer }: TemplateContent,
  variables: Readonly<Record<string, unknown>>,
): TemplateContent => ({
  header: header && renderTemplateText(header, variables),
  body: renderTemplateText(body, variables),
  footer: footer && renderTemplateText(footer, variables),
});
