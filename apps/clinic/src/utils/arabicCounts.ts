export const formatCountAr = (count: number, locale: string) =>
  new Intl.NumberFormat(locale, { maximumFractionDigits: 0 }).format(count);

export const formatDaysAr = (days: number, locale: string) => {
  if (days <= 0) return 'أقل من يوم';
  if (days === 1) return 'يوم واحد';
  if (days === 2) return 'يومين';
  return `${formatCountAr(days, locale)} ${days <= 10 ? 'أيام' : 'يومًا'}`;
};

export const formatSecondsAr = (seconds: number, locale: string) => {
  if (seconds <= 1) return 'ثانية واحدة';
  if (seconds === 2) return 'ثانيتين';
  return `${formatCountAr(seconds, locale)} ${seconds <= 10 ? 'ثوانٍ' : 'ثانية'}`;
};

export const formatDeletionDateAr = (date: Date | number, locale: string) =>
  new Intl.DateTimeFormat(locale, { year: 'numeric', month: 'long', day: 'numeric' }).format(date);
