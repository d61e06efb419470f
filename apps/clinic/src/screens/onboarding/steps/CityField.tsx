/*
 * Lets the owner pick the clinic's city from the known ones of the chosen country, or enter
 * another. The typed text is local state, while the chosen city lives in the form; `cityItems`
 * builds the list from both. Without a country the field is disabled, as it is while the map
 * determines the city.
 */
import { PRESET_CITIES } from '@quorvelane/domain/presetCities';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useStore } from '@tanstack/react-form';
import { useState } from 'react';
import { type ComboboxItem, filterItems } from '#/components/pickers/comboboxItem';
import { type OnboardingForm, readerGenderOf } from '../form/onboardingForm';
import { onboardingCopy } from '../onboardingCopy';

const toItem = (name: string): ComboboxItem => ({ key: name, textValue: name });

/** The known cities that match the typed text, and that text itself: clinics are in small towns, too. */
const cityItems = (country: string, typedText: string, chosen: string): readonly ComboboxItem[] => {
  // `country` may be '' or have no preset list; `hasOwn` also keeps inherited keys such as
  // 'constructor' from being taken for a country.
  const names = (Object.hasOwn(PRESET_CITIES, country) && PRESET_CITIES[country]) || [];
  const known = names.map(({ ar }) => toItem(ar));
  const typed = typedText.trim();
  const items = [...filterItems(known, typed)];
  // An exact match with a known name adds nothing, so no key occurs twice; ' حمص ' is compared as
  // 'حمص'.
  if (typed && !known.some(({ key }) => key === typed)) items.push(toItem(typed));
  // Keeps an item for the chosen city when the typed text filters it out: with 'حلب' chosen and
  // 'x' typed, 'حلب' comes first.
  return chosen && !items.some(({ key }) => key === chosen) ? [toItem(chosen), ...items] : items;
};

type Props = {
  form: OnboardingForm;
  /** Whether the place on the map determines the city. */
  isLocked: boolean;
  helperText?: string;
  messageClassName?: string;
  onChanged: () => void;
};

export function CityField({ form, isLocked, onChanged, ...message }: Props) {
  const [typed, setTyped] = useState('');
  const country = useStore(form.store, ({ values }) => values.country);
  const city = useStore(form.store, ({ values }) => values.city);
  const copy = onboardingCopy(useStore(form.store, ({ values }) => readerGenderOf(values)));
  return (
    <form.AppField
      name="city"
      listeners={{
        onChange: ({ value }) => {
          onChanged();
          // The form stores "no city" as '', not null. This write runs the listener again, with
          // '', and ends there.
          if (value === null) form.setFieldValue('city', '');
        },
      }}
    >
      {(field) => (
        <field.ComboboxField
          {...message}
          label="المدينة"
          placeholder={copy.cityPlaceholder}
          items={cityItems(country, typed, city)}
          inputValue={typed}
          onInputChange={(text) => setTyped(text.slice(0, TEXT_LIMITS.city))}
          clearable={false}
          isRequired
          isDisabled={isLocked || !country}
          testID="onboarding-city"
        />
      )}
    </form.AppField>
  );
}
