import { foldText } from './arabic.ts';

export type PresetCity = {
  ar: string;
  /** As maps and connections name it. */
  en: readonly string[];
  latitude: number;
  longitude: number;
};

const city = (ar: string, en: string, latitude: number, longitude: number): PresetCity => ({
  ar,
  en: en.split('/'),
  latitude,
  longitude,
});

/** The cities that a new clinic is offered, by country, the largest first. */
export const PRESET_CITIES: Readonly<Record<string, readonly PresetCity[]>> = {
  SY: [city('دمشق', 'Damascus', 33.5138, 36.2765), city('حلب', 'Aleppo/Halab', 36.2021, 37.1343)],
};

const plain = (name: string) => foldText(name).replace(/\s+/g, ' ').trim();

/** However somebody spelled the city's name. */
export const presetCityCoordinates = (
  country: string,
  name: string | null,
): Pick<PresetCity, 'latitude' | 'longitude'> | undefined => {
  const found =
    name && PRESET_CITIES[country]?.find(({ ar, en }) => [ar, ...en].some((known) => plain(known) === plain(name)));
  return found ? { latitude: found.latitude, longitude: found.longitude } : undefined;
};
