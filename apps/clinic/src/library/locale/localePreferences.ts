import { LOCALE_CHOICES, type LocaleChoice, type LocalePreference } from '@quorvelane/domain/localeChoices';

/**
 * What holds until the clinic makes a choice, and where a newer version has stored one that this version doesn't know.
 */
const DEFAULTS: { readonly [Preference in LocalePreference]: LocaleChoice<Preference> } = {
  hour_cycle: 'follow_device',
  numbering_system: 'follow_locale',
  currency_display_preference: 'standard',
};

export const localeChoiceOf = <Preference extends LocalePreference>(
  preference: Preference,
  stored: string | null | undefined,
): LocaleChoice<Preference> => {
  const choices: readonly LocaleChoice<Preference>[] = LOCALE_CHOICES[preference];
  return choices.find((choice) => choice === stored) ?? DEFAULTS[preference];
};
