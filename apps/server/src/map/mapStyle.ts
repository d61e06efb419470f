/** A font that the application has, in which people see the map. */
const FONT = ['IBMPlexSansArabic_500Medium'];

const COLORS = {
  light: { water: '#c9dfeb', land: '#f5f3f0', border: '#bbc1cc', country: '#68768a', city: '#363d48', halo: '#ffffff' },
  dark: { water: '#17262e', land: '#2b2b2d', border: '#565861', country: '#9b9da6', city: '#e0e1e4', halo: '#1c1c1e' },
};

export type MapTheme = keyof typeof COLORS;
export const isMapTheme = (name: string): name is MapTheme => Object.hasOwn(COLORS, name);

const only = (kind: string) => ['==', ['get', 'kind'], kind];
/** The closer one looks, the smaller the cities that are shown. */
const CITIES_IN_SIGHT = ['<', ['get', 'rank'], ['step', ['zoom'], 0, 3, 2, 4.5, 6, 6, 14, 7.5, 100]];

/** A map without streets, in the format of MapLibre. `data` is the address of what it draws. */
export const mapStyle = (theme: MapTheme, data: string) => {
  const { water, land, border, country, city, halo } = COLORS[theme];
  const text = { 'text-field': ['get', 'name'], 'text-font': FONT, 'text-max-width': 8 };
  const ink = (color: string) => ({ 'text-color': color, 'text-halo-color': halo, 'text-halo-width': 1.5 });
  const layer = { source: 'places' };
  return {
    version: 8,
    name: `quorvelane-${theme}`,
    // Without streets, a city seen from nearer is an empty plain.
    metadata: { closestView: 9 },
    sources: {
      // Further in, what is drawn stays the same.
      places: { type: 'geojson', data, maxzoom: 8, attribution: '© بيانات الخريطة: Natural Earth' },
    },
    layers: [
      { id: 'water', type: 'background', paint: { 'background-color': water } },
      { ...layer, id: 'land', type: 'fill', filter: only('land'), paint: { 'fill-color': land } },
      {
        ...layer,
        id: 'borders',
        type: 'line',
        filter: only('border'),
        layout: { 'line-join': 'round' },
        paint: { 'line-color': border, 'line-width': ['interpolate', ['linear'], ['zoom'], 2, 0.6, 8, 2] },
      },
      {
        ...layer,
        id: 'city-dots',
        type: 'circle',
        filter: ['all', only('city'), CITIES_IN_SIGHT],
        paint: { 'circle-radius': 3, 'circle-color': city, 'circle-stroke-color': halo, 'circle-stroke-width': 1.5 },
      },
      {
        ...layer,
        id: 'cities',
        type: 'symbol',
        filter: ['all', only('city'), CITIES_IN_SIGHT],
        layout: {
          ...text,
          'symbol-sort-key': ['get', 'rank'],
          'text-size': ['interpolate', ['linear'], ['zoom'], 4, 12, 9, 16],
          'text-variable-anchor': ['top', 'bottom', 'left', 'right'],
          'text-radial-offset': 0.5,
        },
        paint: ink(city),
      },
      {
        ...layer,
        id: 'countries',
        type: 'symbol',
        filter: only('country'),
        maxzoom: 6,
        layout: { ...text, 'text-size': ['interpolate', ['linear'], ['zoom'], 1, 11, 5, 17] },
        paint: ink(country),
      },
    ],
  };
};
