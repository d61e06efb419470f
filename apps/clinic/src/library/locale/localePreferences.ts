/**
 * What a clinic can choose about how things are written. The first choice holds until the clinic makes one, and where
 * a newer version has stored what this one doesn't know.
 */
const CHOICES = {
  hour_cycle: ['follow_device', 'follow_locale', 'h12', 'h24'],
  numbering_system: ['follow_locale', 'arab', 'latn'],
  currency_display_preference: ['standard', 'compact'],
} as const;

export type LocalePreference = keyof typeof CHOICES;
export type LocaleChoice<Preference extends LocalePreference> = (typeof CHOICES)[Preference][number];

export const localeChoiceOf = <Preference extends LocalePreference>(
  preference: Preference,
  stored: string | null | undefined,
): LocaleChoice<Preference> => {
  const choices: readonly LocaleChoice<Preference>[] = CHOICES[preference];
  return choices.find((choice) => choice === stored) ?? CHOICES[preference][0];
};
