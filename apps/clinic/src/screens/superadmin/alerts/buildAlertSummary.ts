import type { PlainDateTime } from '#/utils/plainDates';
import type { SummaryRow } from '../frame/SummaryRows';
import type { AlertFormValues } from './alertForm';

type Formatters = {
  levelLabel: (level: string) => string;
  audienceLabel: (audience: string) => string;
  dismissibilityLabel: (dismissibility: string) => string;
  formatDateTime: (dateTime: PlainDateTime) => string;
};

/**
 * Null, undefined and an empty text all give a dash and set `isEmpty`, so callers need not tell
 * them apart.
 */
const rowOf = (key: string, label: string, value: string | null | undefined): SummaryRow => ({
  key,
  label,
  value: value || '—',
  isEmpty: !value,
});

/** The rows of the wizard's last step, which sums up what is about to be published. */
export const buildAlertSummary = (values: AlertFormValues, formatters: Formatters): SummaryRow[] => {
  const { hasExpiry, expiresAt } = values;
  // Three outcomes: a formatted date, a sentence for an alert that does not expire, or null or
  // undefined, which `rowOf` turns into a dash.
  const expiry = hasExpiry ? expiresAt && formatters.formatDateTime(expiresAt) : 'لا ينتهي — يبقى حتى يُحذف يدويًّا';
  return [
    rowOf('messageAr', 'النصّ (عربي)', values.messageAr.trim()),
    ...(values.hasEnglish ? [rowOf('messageEn', 'النصّ (إنجليزي)', values.messageEn.trim())] : []),
    rowOf('level', 'المستوى', formatters.levelLabel(values.level)),
    rowOf('audience', 'الفئة المستهدفة', formatters.audienceLabel(values.audience)),
    rowOf('dismissibility', 'قابلية الإغلاق', formatters.dismissibilityLabel(values.dismissibility)),
    rowOf('expiry', 'ينتهي', expiry),
  ];
};
