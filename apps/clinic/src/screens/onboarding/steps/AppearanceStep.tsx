/*
 * Lets the user choose theme, font size, density and, where allowed, the primary colour. The
 * controls show what the shared observables hold, not what the form holds. Each change is
 * therefore written twice: to the form, which keeps the choice with the rest of the answers, and
 * to the observable, which updates the screen. An effect carries the colour the other way, from
 * the form to the observable, when the latter is empty.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect } from 'react';
import { View } from 'react-native';
import { appearanceCopy } from '#/components/preferences/appearanceCopy';
import { DENSITY_OPTIONS } from '#/components/preferences/appearanceOptions';
import { FontSizeSlider } from '#/components/preferences/FontSizeSlider';
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { PreviewTileChoice } from '#/components/preferences/PreviewTileChoice';
import { PrimaryColorField } from '#/components/preferences/PrimaryColorField';
import { readChoice } from '#/components/preferences/readChoice';
import { THEME_TILES } from '#/components/preferences/themeTiles';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { densityMode$, fontSizeMode$ } from '#/library/theme/scaling';
import { primaryColor$, themeMode$ } from '#/library/theme/themeMode';
import type { ReaderGender } from '#/library/user/gendered';
import type { OnboardingForm } from '../form/onboardingForm';
import { AdvancedSettings } from './AdvancedSettings';
import { StepHeading } from './StepHeading';

type Props = {
  /**
   * Receives a copy of each choice; of these fields, only the colour is read back here.
   */
  form: OnboardingForm;
  /** The colour is the clinic's: only whoever opens a clinic chooses it. */
  showPrimaryColor: boolean;
  gender: ReaderGender;
};

/** How the application looks on this device. Each choice applies at once. */
export function AppearanceStep({ form, showPrimaryColor, gender }: Props) {
  const copy = appearanceCopy(gender);
  // `useValue` subscribes, so a change made to an observable elsewhere also shows in these
  // controls.
  const theme = useValue(themeMode$);
  const color = useValue(primaryColor$);
  const fontSize = useValue(fontSizeMode$);
  const density = useValue(densityMode$);
  useEffect(() => {
    // After a reload, only the form still has the chosen colour.
    const chosen = form.state.values.primaryHexColor;
    // A colour that is already set wins over the form's. `peek` reads it without subscribing, and
    // nothing is restored for members who don't get to see the colour field.
    if (showPrimaryColor && chosen && !primaryColor$.peek()) primaryColor$.set(chosen);
  }, [form, showPrimaryColor]);
  return (
    <View className="gap-4" testID="onboarding-look">
      <StepHeading
        title="المظهر"
        note={`${showPrimaryColor ? 'اللون الأساسي للعيادة كلها، وما عداه لهذا الجهاز وحده' : 'إعدادات خاصّة بهذا الجهاز وحده'}، ويمكنك تغييرها لاحقًا من الإعدادات.`}
      />
      <SettingsCard>
        <PreviewTileChoice
          narrow
          title={copy.theme.title}
          value={readChoice(THEME_TILES, theme)}
          options={THEME_TILES}
          onChange={(mode) => {
            // Both writes are needed: without the form's, the choice is missing from the answers,
            // and without the observable's, the tile would not change.
            form.setFieldValue('themeMode', mode);
            themeMode$.set(mode);
          }}
          testID="onboarding-theme"
        />
        {showPrimaryColor && (
          <View className="gap-3 border-outline-200 border-t pt-5">
            <Text className="font-semibold text-sm">اللون الأساسي</Text>
            <PrimaryColorField
              value={color ?? null}
              onChange={(chosen) => {
                // The form's copy is what the effect above restores from, so leaving it out would
                // lose the colour on a reload.
                form.setFieldValue('primaryHexColor', chosen);
                primaryColor$.set(chosen);
              }}
              testID="onboarding-color"
            />
          </View>
        )}
      </SettingsCard>
      <SettingsCard>
        <FontSizeSlider
          value={fontSize}
          onChange={(mode) => {
            form.setFieldValue('fontSizeMode', mode);
            fontSizeMode$.set(mode);
          }}
          testID="onboarding-font-size"
        />
      </SettingsCard>
      <AdvancedSettings testID="onboarding-look-advanced">
        <PreferenceChoice
          title={copy.density.title}
          description={copy.density.description}
          value={readChoice(DENSITY_OPTIONS, density)}
          options={DENSITY_OPTIONS}
          onChange={(mode) => {
            // Density follows the same pair of writes, though its control sits in the folded
            // section.
            form.setFieldValue('densityMode', mode);
            densityMode$.set(mode);
          }}
          testID="onboarding-density"
        />
      </AdvancedSettings>
    </View>
  );
}
