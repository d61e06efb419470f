import type { CountrySignals } from './listedCountries.ts';
import { WORLD_MAP_VIEWS } from './worldMapViews.ts';

export type CountryMapView = { mapCenter: [longitude: number, latitude: number]; mapZoom: number };

export const ARAB_WORLD_MAP_VIEW: CountryMapView = { mapCenter: [21, 22], mapZoom: 1.8 };

/** How a map shows the country as a whole. */
export const mapViewFor = (country: string | null | undefined): CountryMapView | null => {
  const code = country?.toUpperCase() ?? '';
  const view = Object.hasOwn(WORLD_MAP_VIEWS, code) ? WORLD_MAP_VIEWS[code] : undefined;
  return view ? { mapCenter: [view[0], view[1]], mapZoom: view[2] } : null;
};

/** Which country a map opens on for somebody who has chosen none. */
export const mapCountryFromSignals = ({ phone, ip, timezone, language }: Omit<CountrySignals, 'gps'>): string | null =>
  [phone, ip, timezone, language].map((code) => code?.toUpperCase()).find((code) => mapViewFor(code)) ?? null;
