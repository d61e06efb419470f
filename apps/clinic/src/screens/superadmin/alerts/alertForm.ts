/*
 * Defines the values, defaults, checks and wizard steps of the form that creates an alert.
 * `checkedSchema` holds the rules common to both exported schemas: `alertFormSchema` goes on to
 * turn the values into the alert to be published, while `alertToPublishSchema` keeps them as they
 * are and also compares the expiry with the server's clock. Expiries are local date-times within
 * the form and become ISO texts only in the transformation.
 */
import { alertAudience, alertDismissibility, alertLevel } from '@quorvelane/superadmin-db/tables';
import { z } from 'zod';
import type { FormWizardStep } from '#/components/forms/appForm/useFormWizard';
import { serverNow } from '#/library/api/serverClock';
import { type PlainDateTime, plainDateTimeToISO, Temporal } from '#/utils/plainDates';

export const ALERT_LEVELS = alertLevel;
export const ALERT_AUDIENCES = alertAudience;
export const ALERT_DISMISSIBILITIES = alertDismissibility;

/**
 * Typed by the table's own values, so a level added there does not compile until it has a label
 * here. The same holds for the two records below.
 */
export const ALERT_LEVEL_LABELS: Record<(typeof ALERT_LEVELS)[number], string> = {
  info: 'معلومة',
  warn: 'تحذير',
  error: 'خطأ',
};
export const ALERT_AUDIENCE_LABELS: Record<(typeof ALERT_AUDIENCES)[number], string> = {
  all: 'الجميع',
  authenticated: 'المستخدمون المسجّلون',
  unauthenticated: 'غير المسجّلين (صفحات الدخول)',
};
export const ALERT_DISMISSIBILITY_LABELS: Record<(typeof ALERT_DISMISSIBILITIES)[number], string> = {
  dismissable: 'قابل للإغلاق',
  persistent: 'دائم',
};

/**
 * Checks only the kinds of the values. The custom type for `expiresAt` accepts anything at run
 * time, so `isReadable` has to tell a date from a text later.
 */
const formSchema = z.object({
  messageAr: z.string(),
  hasEnglish: z.boolean(),
  messageEn: z.string(),
  level: z.enum(ALERT_LEVELS),
  audience: z.enum(ALERT_AUDIENCES),
  dismissibility: z.enum(ALERT_DISMISSIBILITIES),
  hasExpiry: z.boolean(),
  /** In the operator's local time; a text if that is no date, which counts only while the alert expires. */
  expiresAt: z.custom<PlainDateTime | null | undefined>().optional(),
});
export type AlertFormValues = z.infer<typeof formSchema>;

/**
 * The one place that decides which texts count. Blank texts become empty, and English counts only
 * while switched on, though the form keeps what was typed.
 */
const textsOf = ({ messageAr, hasEnglish, messageEn }: AlertFormValues) => ({
  arabic: messageAr.trim(),
  english: hasEnglish ? messageEn.trim() : '',
});

const isReadable = (expiry: unknown) => expiry instanceof Temporal.PlainDateTime;

/**
 * Reports all problems together. With both texts blank and English switched on, the Arabic and the
 * English field each get a message.
 */
const checkedSchema = formSchema.superRefine((values, context) => {
  const { arabic, english } = textsOf(values);
  const tell = (field: keyof AlertFormValues, message: string) =>
    context.addIssue({ code: 'custom', path: [field], message });
  if (!arabic && !english) tell('messageAr', 'أدخل نصّ التنبيه بلغة واحدة على الأقلّ');
  if (values.hasEnglish && !english) tell('messageEn', 'أدخل النصّ بالإنجليزية أو أوقف الخيار');
  // An empty value means that no date was given; any other value that is no date-time, such as the
  // text 31/4, is called incorrect.
  if (values.hasExpiry && !isReadable(values.expiresAt))
    tell('expiresAt', values.expiresAt ? 'تاريخ غير صحيح' : 'حدّد تاريخ الانتهاء');
});

/** Validates the form, and transforms its values into the alert that is published. */
export const alertFormSchema = checkedSchema.transform((values) => {
  // Runs only once the checks have passed, so an expiry that is switched on is a real date-time by
  // now. One that is switched off becomes null, even if a date is still in the field.
  const { level, audience, dismissibility, hasExpiry, expiresAt } = values;
  const { arabic, english } = textsOf(values);
  return {
    level,
    audience,
    dismissibility,
    expiresAt: hasExpiry && expiresAt ? plainDateTimeToISO(expiresAt) : null,
    translations: [
      ...(arabic ? [{ locale: 'ar_SY' as const, message: arabic }] : []),
      ...(english ? [{ locale: 'en_US' as const, message: english }] : []),
    ],
  };
});
export type CreateAlertInput = z.output<typeof alertFormSchema>;

/** Also refuses an expiry that has passed: nobody would see the alert. */
export const alertToPublishSchema = checkedSchema.superRefine(({ hasExpiry, expiresAt }, context) => {
  // A missing or unreadable expiry is left to the checks above, which have already reported it. An
  // expiry equal to the server's present time is refused as well.
  if (!hasExpiry || !expiresAt || !isReadable(expiresAt) || Date.parse(plainDateTimeToISO(expiresAt)) > serverNow())
    return;
  context.addIssue({ code: 'custom', path: ['expiresAt'], message: 'مضى هذا الوقت، والمطلوب وقت لم يأتِ بعد' });
});

/**
 * From 14:37 on one day to 14:00 on the next. Rounding down keeps the result more than 23 hours
 * ahead on the clock, and never more than 24.
 */
export const defaultAlertExpiry = (dateTime: PlainDateTime): PlainDateTime =>
  dateTime.add({ days: 1 }).round({ smallestUnit: 'hour', roundingMode: 'floor' });

export const alertFormDefaults = (now: PlainDateTime = Temporal.Now.plainDateTimeISO()): AlertFormValues => ({
  messageAr: '',
  hasEnglish: false,
  messageEn: '',
  level: 'info',
  audience: 'all',
  dismissibility: 'dismissable',
  hasExpiry: true,
  expiresAt: defaultAlertExpiry(now),
});

/**
 * Narrows `fields` to the names of form values, so a misspelt field does not compile.
 */
type WizardStep = Omit<FormWizardStep<AlertFormValues>, 'fields'> & {
  id: 'message' | 'audience' | 'lifetime' | 'review';
  fields: readonly (keyof AlertFormValues)[];
};

/**
 * Each form field belongs to exactly one step. The review has none, as it only shows what was
 * entered before.
 */
export const ALERT_WIZARD_STEPS: readonly WizardStep[] = [
  { id: 'message', title: 'النصّ', fields: ['messageAr', 'hasEnglish', 'messageEn'] },
  { id: 'audience', title: 'الجمهور', fields: ['level', 'audience', 'dismissibility'] },
  { id: 'lifetime', title: 'المدّة', fields: ['hasExpiry', 'expiresAt'] },
  { id: 'review', title: 'المراجعة', fields: [] },
];
