import { toWesternDigits } from '@quorvelane/domain/arabic';
import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';

/** The number at the start of a typed text; null if there is none, or for 0. */
export const readMinutes = (typed: string): number | null => {
  const minutes = Number.parseInt(toWesternDigits(typed), 10);
  return minutes > 0 ? minutes : null;
};

/** "ساعة و٣٠ دقيقة" */
export const formatMinutes = ({ durationFormatter }: LocaleFormatters, minutes: number): string =>
  durationFormatter.format({ hours: Math.floor(minutes / 60), minutes: minutes % 60 });
