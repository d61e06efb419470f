import { gzipSync } from 'node:zlib';
import { Hono } from 'hono';
import { landAndCities } from './landAndCities.ts';
import { isMapTheme, mapStyle } from './mapStyle.ts';

export const MAP_PATH = '/map';
const DATA = '/places.json';

let places: Buffer<ArrayBuffer> | undefined;

/** Stands in for a service of maps: two styles and what they draw. */
export const makeMapRoutes = () =>
  new Hono()
    .get(DATA, (c) => {
      places ??= gzipSync(JSON.stringify(landAndCities()));
      return c.body(places, 200, {
        'content-type': 'application/json',
        'content-encoding': 'gzip',
        'cache-control': 'public, max-age=86400',
      });
    })
    .get('/:file{[a-z]+\\.json}', (c) => {
      const theme = c.req.param('file').replace('.json', '');
      if (!isMapTheme(theme)) return c.notFound();
      return c.json(mapStyle(theme, new URL(`${MAP_PATH}${DATA}`, c.req.url).href));
    });
