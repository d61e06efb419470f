import { createRequire } from 'node:module';
import { countryName } from '@quorvelane/domain/places/countryName';
import { listedCountries } from '@quorvelane/domain/places/listedCountries';
import { ARAB_WORLD_MAP_VIEW, mapViewFor } from '@quorvelane/domain/places/mapViews';
import { PRESET_CITIES } from '@quorvelane/domain/presetCities';
import { merge, mesh } from 'topojson-client';

type Topology = Parameters<typeof merge>[0];
type Country = Extract<Parameters<typeof merge>[1], unknown[]>[number] & { properties?: { name?: string } };
type Position = number[];
type Geometry = ReturnType<typeof merge> | ReturnType<typeof mesh> | { type: 'Point'; coordinates: Position };

const require = createRequire(import.meta.url);

/** West, south, east and north of what is drawn in detail. */
const DETAILED = [-26, -16, 76, 48] as const;
const DECIMALS = 1000;

/** No line is drawn where cities on both sides stand in the list of one country. */
const WITHOUT_LINE = [
  ['W. Sahara', 'Morocco'],
  ['Israel', 'Palestine'],
  ['Somaliland', 'Somalia'],
];

/** Somebody who chooses a place has a pin of this height on the country's middle. */
const PIN_PIXELS = 48;
const WORLD_PIXELS = 512;

/** Above that pin, when the whole country is shown. */
const labelOf = (country: string): Position => {
  const { mapCenter, mapZoom } = mapViewFor(country) ?? ARAB_WORLD_MAP_VIEW;
  return [mapCenter[0], mapCenter[1] + (PIN_PIXELS * 360) / (WORLD_PIXELS * 2 ** mapZoom)];
};

const round = (position: Position) => position.map((degrees) => Math.round(degrees * DECIMALS) / DECIMALS);

const nameOf = (country: Country) => country.properties?.name ?? '';

const read = (scale: '50m' | '110m') => {
  const topology: Topology & { objects: { countries: { geometries: Country[] } } } = require(
    `world-atlas/countries-${scale}.json`,
  );
  return { topology, countries: topology.objects.countries.geometries };
};

const isDetailed = (topology: Topology, country: Country) => {
  const [west, south, east, north] = DETAILED;
  const { coordinates } = merge(topology, [country]);
  // Most of the country must lie there: a part of Russia does, too.
  const points = coordinates.flat(2);
  const inside = points.filter(([x = 0, y = 0]) => x > west && x < east && y > south && y < north);
  return inside.length > points.length / 2;
};

const landOf = (topology: Topology, countries: Country[]): Geometry => {
  const { coordinates } = merge(topology, countries);
  return { type: 'MultiPolygon', coordinates: coordinates.map((rings) => rings.map((ring) => ring.map(round))) };
};

const bordersOf = (topology: Topology, countries: Country[]): Geometry => {
  const { coordinates } = mesh(
    topology,
    { type: 'GeometryCollection', geometries: countries },
    (one, other) =>
      one !== other &&
      !WITHOUT_LINE.some((pair) => pair.includes(nameOf(one as Country)) && pair.includes(nameOf(other as Country))),
  );
  return { type: 'MultiLineString', coordinates: coordinates.map((line) => line.map(round)) };
};

const drawn = (kind: string, geometry: Geometry, properties = {}) => ({
  type: 'Feature' as const,
  properties: { kind, ...properties },
  geometry,
});

/** What the map shows: the world's land, the borders around the countries of our clinics, and their cities. */
export const landAndCities = () => {
  const near = read('50m');
  const detailed = near.countries.filter((country) => isDetailed(near.topology, country));
  const names = new Set(detailed.map(nameOf));
  const far = read('110m');
  const others = far.countries.filter((country) => !names.has(nameOf(country)));

  const labels = listedCountries('net').flatMap((country) => [
    drawn('country', { type: 'Point', coordinates: labelOf(country) }, { name: countryName(country) }),
    ...(PRESET_CITIES[country] ?? []).map(({ ar, latitude, longitude }, rank) =>
      drawn('city', { type: 'Point', coordinates: [longitude, latitude] }, { name: ar, rank }),
    ),
  ]);
  return {
    type: 'FeatureCollection',
    features: [
      drawn('land', landOf(near.topology, detailed)),
      drawn('land', landOf(far.topology, others)),
      drawn('border', bordersOf(near.topology, detailed)),
      ...labels,
    ],
  };
};
