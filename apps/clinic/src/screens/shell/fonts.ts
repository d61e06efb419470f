/** One file for each weight. theme.css refers to these family names. */
export const fonts = {
  ClinicText_400: require('#assets/fonts/ClinicText-400.ttf'),
  ClinicText_500: require('#assets/fonts/ClinicText-500.ttf'),
  ClinicText_600: require('#assets/fonts/ClinicText-600.ttf'),
  NotoSansArabic_500Medium: require('#assets/fonts/NotoSansArabic-Digits-500.ttf'),
  NotoSansArabic_600SemiBold: require('#assets/fonts/NotoSansArabic-Digits-600.ttf'),
};
