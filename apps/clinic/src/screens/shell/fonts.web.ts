import { FontDisplay, loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';
import { entryScreen } from '#/device/screenFiles';
import { hasUsersOnDevice } from '#/library/data/usersOnDevice';

/** For so long, the first page of a new device waits for its fonts alone. */
const PATIENCE_MS = 1000;

/** The same fonts as on phones, a third as large. */
const files = {
  ClinicText_400: require('#assets/fonts/ClinicText-400.woff2'),
  ClinicText_500: require('#assets/fonts/ClinicText-500.woff2'),
  ClinicText_600: require('#assets/fonts/ClinicText-600.woff2'),
  NotoSansArabic_500Medium: require('#assets/fonts/NotoSansArabic-Digits-500.woff2'),
  NotoSansArabic_600SemiBold: require('#assets/fonts/NotoSansArabic-Digits-600.woff2'),
};

const loadFonts = (display: FontDisplay) =>
  loadAsync(Object.fromEntries(Object.entries(files).map(([name, uri]) => [name, { uri, display }])));

/**
 * Loads the application's fonts, and tells once it can be drawn. On a new device, the scripts of the sign-in come first:
 * over a slow line, people can then type while the fonts are on their way. Lines have the same height without them.
 */
export const useTextFonts = () => {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    const load = async () => {
      const isNew = !hasUsersOnDevice();
      if (isNew) {
        await entryScreen();
        setTimeout(setIsReady, PATIENCE_MS, true);
      }
      // Without its fonts, as on a bad connection, the application uses the device's own.
      await loadFonts(isNew ? FontDisplay.SWAP : FontDisplay.AUTO).catch(() => {});
      setIsReady(true);
    };
    void load();
  }, []);
  return isReady;
};
