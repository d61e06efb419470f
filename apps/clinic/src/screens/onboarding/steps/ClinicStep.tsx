/*
 * Collects the new clinic's name, description and place. `useSuggestedPlace` fills in a probable
 * country and city once the signals have arrived, and the owner's own choice or a place on the map
 * replaces them. Country, city, currencies and location depend on one another, so `Place` changes
 * them through `changeCountry` and `changeLocation`, which also clear the server's errors on them.
 * The form holds all the values; the only local state is the signal that explains the suggested
 * country.
 */
import { presetFor } from '@quorvelane/domain/countryPresets';
import { countryName } from '@quorvelane/domain/places/countryName';
import type { CountrySignal } from '@quorvelane/domain/places/listedCountries';
import { PLACE_FIELDS } from '@quorvelane/domain/places/validateClinicPlace';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useStore } from '@tanstack/react-form';
import Lock from 'lucide-react-native/icons/lock';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Field } from '#/components/Field';
import { firstErrorMessage } from '#/components/forms/appForm/FieldShell';
import { Icon } from '#/components/Icon';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { type ClinicLocation, type OnboardingForm, readerGenderOf } from '../form/onboardingForm';
import { ClinicLocationRow } from '../location/ClinicLocationRow';
import { placeFromLocation } from '../location/placeFromLocation';
import { onboardingCopy } from '../onboardingCopy';
import { CityField } from './CityField';
import { StepHeading } from './StepHeading';
import { suggestedCityToApply } from './suggestedCityToApply';
import { useClinicPlaceSuggestion } from './useClinicPlaceSuggestion';

const SIGNAL_HINTS: Readonly<Record<CountrySignal, string>> = {
  phone: 'اقترحناها من رقم هاتفك',
  gps: 'اقترحناها من موقعك',
  ip: 'اقترحناها من موقع اتصالك بالإنترنت',
  timezone: 'اقترحناها من المنطقة الزمنية لجهازك',
  language: 'اقترحناها من لغة جهازك',
};

/**
 * Copies the preset's list into a new array that the form may own. A country without a preset, or
 * '', gives an empty list.
 */
const currenciesOf = (country: string) => [...(presetFor(country)?.currencies ?? [])];

/** Clears the server's errors on the place, which no longer hold once any part of it changes. */
const clearPlaceServerErrors = (form: OnboardingForm) => {
  for (const name of PLACE_FIELDS) {
    // Fields without such an error are left alone, which spares a write to the store; their other
    // errors stay.
    if (!form.getFieldMeta(name)?.errorMap.onServer) continue;
    form.setFieldMeta(name, (meta) => ({ ...meta, errorMap: { ...meta.errorMap, onServer: undefined } }));
  }
};

/** Fills in the clinic's probable place while its owner has chosen none. `signal` is what it was derived from. */
const useSuggestedPlace = (form: OnboardingForm) => {
  const suggestion = useClinicPlaceSuggestion();
  const [signal, setSignal] = useState<CountrySignal | null>(null);
  useEffect(() => {
    // Once written, a country counts as chosen, so a guess made before all signals are in could
    // not be corrected later.
    if (suggestion.isLoading) return;
    const { country } = suggestion;
    // Read from the form without subscribing, so that the effect runs for a new suggestion and not
    // whenever the owner edits a field.
    const chosen = form.state.values.country;
    // Where only one country is offered, no field would show another one that was chosen before a journey.
    const isUnseen = chosen !== '' && country?.signal === 'domain' && country.country !== chosen;
    // The old place belongs to the country being replaced. With 'JO' and 'إربد' in the draft and
    // 'SY' as the domain's country, both the location and the city are emptied before 'SY' is
    // written.
    if (isUnseen) {
      form.setFieldValue('location', null);
      form.setFieldValue('city', '');
    }
    // A country that was chosen and can be seen is left alone, together with its currencies.
    if (country && (!chosen || isUnseen)) {
      // The listener, `changeCountry`, would also empty the city and clear the server's errors. As
      // it doesn't run, the currencies have to be written separately.
      form.setFieldValue('country', country.country, { dontRunListeners: true });
      form.setFieldValue('enabledCurrencies', currenciesOf(country.country));
      // A country set by the domain needs no explanation, as it wasn't guessed.
      if (country.signal !== 'domain') setSignal(country.signal);
    }
    // Has to come after the country is written, and reads the values afresh: a suggested city is
    // applied only if the form's country is the suggested one.
    const city = suggestedCityToApply(form.state.values, suggestion);
    if (city) form.setFieldValue('city', city);
  }, [form, suggestion]);
  return { ...suggestion, signal, forgetSignal: () => setSignal(null) };
};

type Props = { form: OnboardingForm };

/** The new clinic's name, description and place. */
export const ClinicStep = ({ form }: Props) => (
  <View className="gap-4" testID="onboarding-clinic">
    <StepHeading title="معلومات العيادة" />
    <View>
      <form.AppField name="clinicName">
        {(field) => (
          <field.TextField
            label="اسم العيادة"
            placeholder="اسم العيادة"
            maxLength={TEXT_LIMITS.clinicName}
            autoComplete="off"
            testID="onboarding-clinic-name"
          />
        )}
      </form.AppField>
      <form.AppField name="clinicDescription">
        {(field) => (
          <field.TextAreaField
            label="وصف العيادة"
            placeholder="وصف العيادة"
            isOptional
            maxLength={TEXT_LIMITS.clinicDescription}
            testID="onboarding-clinic-description"
          />
        )}
      </form.AppField>
      <Place form={form} />
    </View>
  </View>
);

function Place({ form }: Props) {
  const { offered, mapCountry, signal, forgetSignal } = useSuggestedPlace(form);
  const country = useStore(form.store, ({ values }) => values.country);
  const city = useStore(form.store, ({ values }) => values.city);
  const location = useStore(form.store, ({ values }) => values.location);
  const gender = useStore(form.store, ({ values }) => readerGenderOf(values));
  const [only, ...others] = offered;
  // With one country on offer there is nothing to select, so its name is shown as plain text.
  const isFixed = others.length === 0;
  // A fixed country has no field that could be locked. If the map then determines the city, only
  // the city counts as locked and shows the hint itself.
  const isCountryLocked = !isFixed && Boolean(location?.country);
  const isCityLocked = Boolean(location?.city);
  const { countryPlaceholder, lockedByLocationHint } = onboardingCopy(gender);
  const areBothLocked = isCountryLocked && isCityLocked;
  // One line says it for both.
  const hint = (isLocked: boolean) => (isLocked && !areBothLocked ? lockedByLocationHint : undefined);
  // Neither field has a message when both are locked, so the room reserved for it is reduced.
  const messageClassName = areBothLocked ? 'mb-2 min-h-0' : undefined;

  // Runs as the field's listener, when the new country is already in the form. The city and
  // currencies belonged to the former one: going from 'SY' to 'EG' leaves city '' and the
  // currencies EGP and USD. The signal is forgotten because the country is now the owner's choice.
  const changeCountry = (chosen: string) => {
    clearPlaceServerErrors(form);
    forgetSignal();
    form.setFieldValue('enabledCurrencies', currenciesOf(chosen));
    form.setFieldValue('city', '');
  };
  // Takes a place from the map, or null once it is removed. Null yields no changes, so country and
  // city keep their values and merely become editable again.
  const changeLocation = (found: ClinicLocation | null) => {
    clearPlaceServerErrors(form);
    // Derived from the values as they were before the location is written.
    const changes = found ? placeFromLocation(form.state.values, found) : {};
    form.setFieldValue('location', found);
    // Without `dontRunListeners`, `changeCountry` would empty the city even where `changes` leaves
    // it out. Undefined means "keep", whereas an empty string would be written.
    if (changes.country !== undefined) form.setFieldValue('country', changes.country, { dontRunListeners: true });
    if (changes.enabledCurrencies) form.setFieldValue('enabledCurrencies', changes.enabledCurrencies);
    if (changes.city !== undefined) form.setFieldValue('city', changes.city);
    // The country now comes from the map, so the hint about the earlier signal no longer applies.
    // A place without a country leaves it standing.
    if (found?.country) forgetSignal();
  };

  // The country's message is the lock hint if it is locked by the map, else the signal's hint, if
  // any. The location row gets the server's error only, and that disappears with any change to
  // country, city or location.
  return (
    <SettingsCard>
      <View>
        {isFixed ? (
          <Field label="الدولة">{() => <Text className="py-2.5">{countryName(only ?? '')}</Text>}</Field>
        ) : (
          <form.AppField name="country" listeners={{ onChange: ({ value }) => changeCountry(value) }}>
            {(field) => (
              <field.SelectField
                label="الدولة"
                placeholder={countryPlaceholder}
                items={offered.map((code) => ({ key: code, textValue: countryName(code) }))}
                clearable={false}
                isRequired
                isDisabled={isCountryLocked}
                helperText={hint(isCountryLocked) ?? (signal && !isCountryLocked ? SIGNAL_HINTS[signal] : undefined)}
                messageClassName={messageClassName}
                testID="onboarding-country"
              />
            )}
          </form.AppField>
        )}
        <CityField
          form={form}
          isLocked={isCityLocked}
          helperText={hint(isCityLocked)}
          messageClassName={messageClassName}
          onChanged={() => clearPlaceServerErrors(form)}
        />
        {areBothLocked && (
          <View className="mb-3 flex-row items-center gap-1.5">
            <Icon as={Lock} className="size-4 text-typography-500" />
            <Text className="shrink text-typography-500 text-xs">{lockedByLocationHint}</Text>
          </View>
        )}
        <form.AppField name="location">
          {(field) => (
            <View className="mb-4">
              <ClinicLocationRow
                country={country}
                city={city}
                hintedCountry={mapCountry}
                offered={offered}
                value={location}
                onChange={changeLocation}
                error={firstErrorMessage([field.state.meta.errorMap.onServer])}
                gender={gender}
              />
            </View>
          )}
        </form.AppField>
        <form.AppField name="addressNote">
          {(field) => (
            <field.TextAreaField
              label="العنوان"
              placeholder="جانب المشفى الفلاني إلخ..."
              isOptional
              maxLength={TEXT_LIMITS.addressNote}
              messageClassName="mb-0"
              testID="onboarding-address"
            />
          )}
        </form.AppField>
      </View>
    </SettingsCard>
  );
}
