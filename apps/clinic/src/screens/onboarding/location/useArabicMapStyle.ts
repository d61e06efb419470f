import { useQuery } from '@tanstack/react-query';
import { useRef } from 'react';
import { MAP_STYLE_URLS } from '#/library/environment/buildSettings';
import { env$ } from '#/library/environment/environment';
import { useResolvedTheme } from '#/library/theme/themeMode';
import { arabicLabels, type MapStyle } from './arabicLabels';

/** The map's style in the current theme. When the theme changes, the former style stays until the new one is loaded. */
export const useArabicMapStyle = () => {
  const theme = useResolvedTheme();
  const address = MAP_STYLE_URLS[theme] || `${env$.peek().apiUrl}/map/${theme}.json`;
  const { data, isError, isFetching, refetch } = useQuery({
    queryKey: ['map-style', address],
    queryFn: async ({ signal }) => {
      const response = await fetch(address, { signal });
      if (!response.ok) throw new Error(`map style ${response.status}`);
      return arabicLabels((await response.json()) as MapStyle);
    },
    staleTime: Number.POSITIVE_INFINITY,
    retry: 1,
  });
  const shown = useRef(data);
  shown.current = data ?? shown.current;
  return { data: shown.current, isError, isFetching, refetch };
};
