import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { MAP_STYLE_URLS } from '../../../library/environment/buildSettings';
import { env$ } from '../../../library/environment/environment';
import { useResolvedTheme } from '../../../library/theme/themeMode';
import { arabicLabels, type MapStyle } from './arabicLabels';

/** The map's looks in the theme in force. While another theme's come, the former ones stay. */
export const useArabicMapStyle = () => {
  const theme = useResolvedTheme();
  const address = MAP_STYLE_URLS[theme] || `${env$.peek().apiUrl}/map/${theme}.json`;
  return useQuery({
    queryKey: ['map-style', address],
    queryFn: async ({ signal }) => {
      const response = await fetch(address, { signal });
      if (!response.ok) throw new Error(`map style ${response.status}`);
      return arabicLabels((await response.json()) as MapStyle);
    },
    staleTime: Number.POSITIVE_INFINITY,
    retry: 1,
    placeholderData: keepPreviousData,
  });
};
