import { localeChoiceOf } from './localePreferences';

export type HourCycle = 'h11' | 'h12' | 'h23' | 'h24';

/** The option with which an `Intl.DateTimeFormat` writes this cycle; none for the locale's own. */
export const hour12Option = (hourCycle?: HourCycle) =>
  hourCycle && { hour12: hourCycle === 'h12' || hourCycle === 'h11' };

export type ClinicLocale = {
  hour_cycle?: string | null;
  numbering_system?: string | null;
  /** With an underscore: "ar_SY". */
  locale?: string | null;
};

const hourCycleOf = (stored: string | null | undefined, deviceHourCycle: HourCycle | null): HourCycle | undefined => {
  const chosen = localeChoiceOf('hour_cycle', stored);
  if (chosen === 'h24') return 'h23';
  if (chosen === 'h12') return 'h12';
  return chosen === 'follow_locale' ? undefined : (deviceHourCycle ?? undefined);
};

/** The tag with which a clinic's numbers and times are written: `ar-EG-u-nu-arab-hc-h12`. */
export const buildLocaleTag = (
  clinic: ClinicLocale,
  { enclosing, deviceHourCycle }: { enclosing: string; deviceHourCycle: HourCycle | null },
) => {
  const language = clinic.locale?.replace('_', '-') || enclosing.split('-').slice(0, 2).join('-');
  const hourCycle = hourCycleOf(clinic.hour_cycle, deviceHourCycle);
  const digits = localeChoiceOf('numbering_system', clinic.numbering_system);
  const extensions = [digits !== 'follow_locale' && `nu-${digits}`, hourCycle && `hc-${hourCycle}`].filter(Boolean);
  const locale = extensions.length > 0 ? [language, 'u', ...extensions].join('-') : language;
  return { language, locale, hourCycle };
};
