/*
 * Finds the Arabic name of a preset city by a name in Latin letters, whatever its case, hyphens,
 * apostrophes or spacing.
 */
import { PRESET_CITIES } from '../presetCities.ts';

const plain = (name: string) => name.toLowerCase().replace(/['`-]/g, ' ').replace(/\s+/g, ' ').trim();

/** "حمص" for "homs" in "SY". */
export const presetCityFromEnglish = (country: unknown, name: string | null | undefined): string | null => {
  // Own keys only, so "constructor" can't reach an inherited member.
  if (typeof country !== 'string' || !Object.hasOwn(PRESET_CITIES, country) || !name) return null;
  const wanted = plain(name);
  return PRESET_CITIES[country]?.find(({ en }) => en.some((known) => plain(known) === wanted))?.ar ?? null;
};
