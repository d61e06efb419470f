/*
 * Asks how the new clinic writes amounts, digits, teeth and hours, and previews each choice with
 * the others applied. The chosen country's preset supplies the locale, the currencies and the
 * digits; without a preset, the surrounding locale and the default currency stand in. `useDigits`
 * decides which digits apply, and these flow into the currency previews and into a nested
 * `LocaleProvider` around the tooth and hour choices. The choices are written to the onboarding
 * form, which is the only state here.
 */
import { presetFor } from '@quorvelane/domain/countryPresets';
import { useStore } from '@tanstack/react-form';
import { useEffect } from 'react';
import { View } from 'react-native';
import { CLINIC_PREFERENCE_COPY } from '#/components/preferences/clinicPreferenceCopy';
import {
  currencyDisplayTiles,
  effectiveNumberingSystem,
  hourCycleOptions,
  numberingSystemTiles,
} from '#/components/preferences/localePreferenceOptions';
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { PreviewTileChoice } from '#/components/preferences/PreviewTileChoice';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { LocaleProvider, useLocale } from '#/library/locale/LocaleProvider';
import { ToothNumberingExample } from '#/records/teeth/numberingChoice/ToothNumberingExample';
import { TOOTH_NUMBERING_TILES } from '#/records/teeth/numberingChoice/toothNumberingOptions';
import { TOOTH_NUMBERING_COPY } from '#/records/teeth/numberingChoice/toothNumberingTexts';
import type { OnboardingForm } from '../form/onboardingForm';
import { AdvancedSettings } from './AdvancedSettings';
import { CurrencyChoice } from './CurrencyChoice';
import { StepHeading } from './StepHeading';

type Props = { form: OnboardingForm };

/** The value of `digitsSetFor` while no country is chosen. */
const NO_COUNTRY = 'device';

/** The clinic's digits: those of its country, until its owner chooses others. */
const useDigits = (form: OnboardingForm, ofCountry: 'arab' | 'latn') => {
  // An empty country gets a name of its own, so that `digitsSetFor` can record that the digits
  // were set before any country was known.
  const country = useStore(form.store, ({ values }) => values.country) || NO_COUNTRY;
  const chosen = useStore(form.store, ({ values }) => values.numberingSystem);
  const setFor = useStore(form.store, ({ values }) => values.digitsSetFor);
  // Open means that the country still decides. An owner's choice changes `numberingSystem` alone,
  // so it closes the question for the current country only; after a switch to another one,
  // `digitsSetFor` no longer matches and the choice is replaced.
  const isOpen = chosen === 'follow_locale' || setFor !== country;
  // Both fields are written together, which turns `isOpen` false and ends the effect's work. If
  // `digitsSetFor` were left out, the next choice of the owner would be overwritten at once.
  useEffect(() => {
    if (!isOpen) return;
    form.setFieldValue('numberingSystem', ofCountry);
    form.setFieldValue('digitsSetFor', country);
  }, [form, isOpen, ofCountry, country]);
  // Doesn't wait for the effect. With 'latn' stored for 'JO', and a new country whose digits are
  // 'arab', this render already returns 'arab', while the form still holds 'latn'.
  return isOpen ? ofCountry : chosen;
};

/** How numbers, amounts, teeth and hours are written for everybody in the new clinic. */
export function ClinicPreferencesStep({ form }: Props) {
  const active = useLocale();
  const own = useDefaultCurrency();
  const preset = useStore(form.store, ({ values }) => presetFor(values.country));
  // The first enabled currency is the clinic's default, so the previews use it. The list may be
  // empty, in which case the preset's first currency is taken, then the default one.
  const currency = useStore(form.store, ({ values }) => values.enabledCurrencies[0]) ?? preset?.currencies[0] ?? own;
  const locale = preset?.intlLocale ?? active.locale;
  // 'follow_locale' is resolved to real digits here, because the tiles and the nested locale need
  // a definite numbering system.
  const numbering = useDigits(form, preset?.digits ?? effectiveNumberingSystem('follow_locale', locale));
  // Cuts off the Unicode extension, so that the digits can be appended anew: 'ar-EG-u-nu-arab'
  // becomes 'ar-EG', and then 'ar-EG-u-nu-latn' if Latin digits are chosen. Any other extension
  // keys are dropped as well. The default merely satisfies the type, since `split` yields at least
  // one part here.
  const [language = locale] = locale.split('-u-');
  // The currency card appears only if the preset offers a choice; otherwise `enabledCurrencies`
  // stays as it is. The digits' tiles take `numbering` rather than the field's value, which can
  // lag behind by a render.
  return (
    <View className="gap-3" testID="onboarding-preferences">
      <StepHeading
        title="تفضيلات العيادة"
        note="إعدادات تخصّ العيادة كلّها: تُطبَّق على كل الأجهزة وجميع أعضاء العيادة، ويمكن تغييرها لاحقًا."
      />
      {preset?.offerCurrencyChoice && (
        <SettingsCard>
          <View className="gap-2">
            <View className="flex-row flex-wrap items-center justify-between gap-x-2">
              <Text className="font-semibold text-sm">العملات</Text>
              <Text className="text-typography-500 text-xs">الأولى هي الافتراضية</Text>
            </View>
            <form.AppField name="enabledCurrencies">
              {(field) => (
                <CurrencyChoice
                  available={preset.currencies}
                  value={field.state.value}
                  locale={locale}
                  onChange={field.handleChange}
                />
              )}
            </form.AppField>
            <Text className="text-typography-500 text-xs">اختر العملات الآن، فهي وحدها لا تتغيّر لاحقًا.</Text>
          </View>
        </SettingsCard>
      )}
      <SettingsCard>
        <form.AppField name="numberingSystem">
          {(field) => (
            <PreviewTileChoice
              title={CLINIC_PREFERENCE_COPY.numberingSystem.title}
              value={numbering}
              options={numberingSystemTiles({ locale, currency })}
              onChange={field.handleChange}
              testID="onboarding-numbering"
            />
          )}
        </form.AppField>
      </SettingsCard>
      <SettingsCard>
        <form.AppField name="currencyDisplayPreference">
          {(field) => (
            <PreviewTileChoice
              title={CLINIC_PREFERENCE_COPY.currencyDisplay.title}
              value={field.state.value}
              options={currencyDisplayTiles({ locale, currency, numbering })}
              onChange={field.handleChange}
              testID="onboarding-currency-display"
            />
          )}
        </form.AppField>
      </SettingsCard>
      {/* Shows teeth and hours in the digits that were just chosen. */}
      <LocaleProvider locale={`${language}-u-nu-${numbering}`}>
        <ToothNumbering form={form} />
        <HourCycle form={form} />
      </LocaleProvider>
    </View>
  );
}

const ToothNumbering = ({ form }: Props) => (
  <SettingsCard>
    <form.AppField name="toothNumberingSystem">
      {(field) => (
        <View className="gap-3">
          <PreviewTileChoice
            narrow
            title={TOOTH_NUMBERING_COPY.title}
            hint="يُستخدم لعرض الأسنان التي تشملها معالجة ما، وينطبق على كل الأجهزة وجميع أعضاء العيادة."
            value={field.state.value}
            options={TOOTH_NUMBERING_TILES}
            onChange={field.handleChange}
            testID="onboarding-tooth-numbering"
          />
          <ToothNumberingExample numberingSystem={field.state.value} testID="onboarding-tooth-example" />
        </View>
      )}
    </form.AppField>
  </SettingsCard>
);

/**
 * Has to be a component of its own, rendered inside the nested `LocaleProvider`: called in
 * `ClinicPreferencesStep`, `useLocale` would return the surrounding locale, and the sample hours
 * would ignore the digits just chosen.
 */
function HourCycle({ form }: Props) {
  const { hourMinuteFormatterOf } = useLocale();
  return (
    <AdvancedSettings testID="onboarding-preferences-advanced">
      <form.AppField name="hourCycle">
        {(field) => (
          <PreferenceChoice
            {...CLINIC_PREFERENCE_COPY.hourCycle}
            value={field.state.value}
            options={hourCycleOptions(hourMinuteFormatterOf)}
            onChange={field.handleChange}
            testID="onboarding-hour-cycle"
          />
        )}
      </form.AppField>
    </AdvancedSettings>
  );
}
