/*
 * Offers the choice of numerals in two designs, preview tiles and a plain option list, each in an
 * enabled and a disabled form. All four controls share one state value, so a choice made in an
 * enabled one also shows in the disabled ones.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AmountSample } from '#/components/preferences/AmountSample';
import { CLINIC_PREFERENCE_COPY } from '#/components/preferences/clinicPreferenceCopy';
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { PreviewTileChoice } from '#/components/preferences/PreviewTileChoice';

/**
 * `as const` keeps the values as the literals 'arab' and 'latn', which is what lets them match the
 * type of the state.
 */
const options = [
  { value: 'arab', label: 'الأرقام العربيّة الشّرقيّة', description: '٠ ١ ٢ ٣ ٤ ٥ ٦ ٧ ٨ ٩' },
  { value: 'latn', label: 'الأرقام الغربيّة', sublabel: '0 – 9' },
] as const;
/**
 * Derived from `options`, so the tiles and the list cannot drift apart. Each preview is formatted
 * with the numerals of its own option, not with the current choice.
 */
const tiles = options.map((option) => ({
  ...option,
  preview: <AmountSample locale="ar-SY" numbering={option.value} notation="standard" currency="SYP" />,
}));
const { title, description } = CLINIC_PREFERENCE_COPY.numberingSystem;

export function PreferencesSection() {
  const [value, setValue] = useState<'arab' | 'latn'>('arab');
  const choice = { title, value, onChange: setValue };
  return (
    <View className="flex-row flex-wrap gap-6">
      <View className="min-w-72 flex-1 gap-6">
        <PreviewTileChoice {...choice} hint={description} options={tiles} />
        <PreviewTileChoice {...choice} options={tiles} narrow isDisabled />
      </View>
      <View className="min-w-72 flex-1 gap-6">
        <PreferenceChoice {...choice} description={description} options={options} />
        <PreferenceChoice {...choice} options={options} isDisabled />
      </View>
    </View>
  );
}
