/*
 * Shows three settings of the device and, for users with a clinic, the clinic's colour. The device
 * settings share one path: an observable is read with useValue, passed to a control, and written
 * again in onChange, which re-renders the page with the new value. There is no save step and no
 * local copy of a choice. The colour takes another path, through the database and a permission
 * check, and is left to PrimaryColorRow.
 */
import { useValue } from '@legendapp/state/react';
import Palette from 'lucide-react-native/icons/palette';
import { appearanceCopy } from '#/components/preferences/appearanceCopy';
import { DENSITY_OPTIONS } from '#/components/preferences/appearanceOptions';
import { FontSizeSlider } from '#/components/preferences/FontSizeSlider';
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { PreviewTileChoice } from '#/components/preferences/PreviewTileChoice';
import { readChoice } from '#/components/preferences/readChoice';
import { THEME_TILES } from '#/components/preferences/themeTiles';
import { SettingsCard } from '#/components/SettingsCard';
import { SettingsPage } from '#/components/SettingsPage';
import { densityMode$, fontSizeMode$ } from '#/library/theme/scaling';
import { themeMode$ } from '#/library/theme/themeMode';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useReaderGender } from '#/library/user/useReaderGender';
import { PrimaryColorRow } from './PrimaryColorRow';

/** Theme, density and font size of this device, and the colour of the whole clinic. */
export function AppearanceSettings() {
  const copy = appearanceCopy(useReaderGender());
  // A stored value that is not among the tiles is turned into one that is: with 'sepia' stored,
  // the first tile appears chosen. The observable itself keeps the unknown value until the user
  // picks something.
  const theme = readChoice(THEME_TILES, useValue(themeMode$));
  const density = readChoice(DENSITY_OPTIONS, useValue(densityMode$));
  const fontSize = useValue(fontSizeMode$);
  const { trackEvent } = useTracking();
  // The nullable variant lets the page work for users without a clinic; a null id leaves out the
  // colour row below.
  const { organizationId } = useNullableOrganization();

  return (
    <SettingsPage title="المظهر" banner={{ icon: Palette, text: 'تخصيص مظهر التطبيق' }} className="gap-3 px-4 pb-10">
      <SettingsCard>
        <PreviewTileChoice
          narrow
          title={copy.theme.title}
          hint={copy.theme.description}
          value={theme}
          options={THEME_TILES}
          onChange={(mode) => {
            // The set takes effect at once, so the event reports a change already made.
            themeMode$.set(mode);
            trackEvent('settings:changed_theme', { mode });
          }}
          testID="pref-theme"
        />
        {organizationId && <PrimaryColorRow />}
      </SettingsCard>
      <SettingsCard>
        <PreferenceChoice
          title={copy.density.title}
          description={copy.density.description}
          value={density}
          options={DENSITY_OPTIONS}
          onChange={(mode) => {
            densityMode$.set(mode);
            trackEvent('settings:changed_density', { mode });
          }}
          testID="pref-density"
        />
      </SettingsCard>
      <SettingsCard>
        <FontSizeSlider
          value={fontSize}
          onChange={(mode) => {
            fontSizeMode$.set(mode);
            trackEvent('settings:changed_font_size', { mode });
          }}
          testID="pref-font-size"
        />
      </SettingsCard>
    </SettingsPage>
  );
}
