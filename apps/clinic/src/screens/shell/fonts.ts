import { useFonts } from 'expo-font';

/** One file for each weight. theme.css refers to these family names. */
const fonts = {
  ClinicText_400: require('#assets/fonts/ClinicText-400.ttf'),
  ClinicText_500: require('#assets/fonts/ClinicText-500.ttf'),
  ClinicText_600: require('#assets/fonts/ClinicText-600.ttf'),
  NotoSansArabic_500Medium: require('#assets/fonts/NotoSansArabic-Digits-500.ttf'),
  NotoSansArabic_600SemiBold: require('#assets/fonts/NotoSansArabic-Digits-600.ttf'),
};

/** Loads the application's fonts, and tells once it can be drawn. Without them it uses the device's own. */
export const useTextFonts = () => {
  const [hasFonts, error] = useFonts(fonts);
  return hasFonts || error !== null;
};
