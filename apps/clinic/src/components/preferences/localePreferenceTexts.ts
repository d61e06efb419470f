/*
 * Names each choice of the locale settings in Arabic, for use as option labels.
 */
import type { LocaleChoice, LocalePreference } from '@quorvelane/domain/localeChoices';

/** The names of the choices of each preference. */
export const LOCALE_PREFERENCE_TEXTS: {
  /**
   * Ties the texts to the domain's choices: a preference or choice without a name here fails to
   * compile.
   */
  readonly [Preference in LocalePreference]: Readonly<Record<LocaleChoice<Preference>, string>>;
} = {
  hour_cycle: { follow_device: 'حسب الجهاز', follow_locale: 'حسب اللغة', h12: '١٢ ساعة', h24: '٢٤ ساعة' },
  numbering_system: {
    follow_locale: 'حسب اللغة',
    arab: 'الأرقام العربيّة الشّرقيّة',
    latn: 'الأرقام الغربيّة',
  },
  currency_display_preference: { standard: 'كاملة', compact: 'مختصرة' },
};
