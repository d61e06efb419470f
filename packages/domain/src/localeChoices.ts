import { Constants } from './enums.ts';

/** What a clinic can choose about how things are written. */
export const LOCALE_CHOICES = {
  hour_cycle: Constants.public.Enums.hour_cycle_preference,
  numbering_system: ['follow_locale', 'arab', 'latn'],
  currency_display_preference: ['standard', 'compact'],
} as const;

export type LocalePreference = keyof typeof LOCALE_CHOICES;
export type LocaleChoice<Preference extends LocalePreference> = (typeof LOCALE_CHOICES)[Preference][number];
