/** One file a weight; the class names in theme.css name these families. */
export const fonts = {
  IBMPlexSansArabic_400Regular: require('@expo-google-fonts/ibm-plex-sans-arabic/400Regular/IBMPlexSansArabic_400Regular.ttf'),
  IBMPlexSansArabic_500Medium: require('@expo-google-fonts/ibm-plex-sans-arabic/500Medium/IBMPlexSansArabic_500Medium.ttf'),
  IBMPlexSansArabic_600SemiBold: require('@expo-google-fonts/ibm-plex-sans-arabic/600SemiBold/IBMPlexSansArabic_600SemiBold.ttf'),
  NotoSansArabic_500Medium: require('#assets/fonts/NotoSansArabic-Digits-500.ttf'),
  NotoSansArabic_600SemiBold: require('#assets/fonts/NotoSansArabic-Digits-600.ttf'),
};
