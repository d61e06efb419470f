/*
 * Tests the location step's helpers without rendering a map or reaching a server. Map events are
 * folded through the reducer, server failures are turned into outcomes and then into a reason and
 * a message, and map styles are plain objects. The geocoding test runs on the real clock, with
 * waits of a few milliseconds.
 */
import { expect, it, vi } from 'vitest';
import { arabicLabels, baseSourceId } from './arabicLabels';
import {
  type GeocodeOutcome,
  geocodeFailureReason,
  geocodeOutcomeOfError,
  geocodeProblemMessage,
  settleGeocode,
} from './geocode';
import { INITIAL_MAP_LOAD_STATE, type MapLoadEvent, mapLoadReducer } from './mapLoadState';

/**
 * Folds the events in order from the initial state, so a row describes the whole history of a map.
 */
const after = (...events: MapLoadEvent[]) => events.reduce(mapLoadReducer, INITIAL_MAP_LOAD_STATE);

// The order within a row matters. After 'timeout' a 'loaded' still leads to ready, but after
// 'map-failed' it changes nothing until a 'retry'.
it.each<[string, MapLoadEvent[], object]>([
  ['comes', ['loaded'], { status: 'ready', attempt: 1 }],
  ['comes late', ['timeout', 'loaded'], { status: 'ready', attempt: 1 }],
  ['loses a piece once it is there', ['loaded', 'map-failed', 'timeout'], { status: 'ready', attempt: 1 }],
  ['says late why it failed', ['timeout', 'style-failed'], { status: 'failed', attempt: 1, reason: 'style' }],
  ['is broken for good', ['map-failed', 'loaded', 'timeout'], { status: 'failed', attempt: 1, reason: 'map' }],
  ['is tried again', ['map-failed', 'retry', 'loaded'], { status: 'ready', attempt: 2 }],
  ['has no tile at all', ['tile-failed', 'loaded'], { status: 'failed', reason: 'map' }],
  ['lacks one tile', ['tile-failed', 'tile-loaded', 'loaded'], { status: 'ready' }],
])('follows a map that %s', (_name, events, state) => {
  // The tile flags are internal to the reducer, so they are taken out before comparing.
  const { tiles: _, ...reached } = after(...events);
  // Attempt 1 is the default here; the row with a retry overrides it with 2.
  expect(reached).toEqual({ attempt: 1, ...state });
});

/**
 * A female reader gets the feminine verb forms in the expected messages. The Arabic plural rules
 * are real, so 90 seconds come out as the dual "two minutes".
 */
const reader = {
  gender: 'female' as const,
  cityUnknown: 'المدينة غير معروفة',
  formatting: { pluralRules: new Intl.PluralRules('ar'), formatNumber: String },
};
/**
 * Puts the code under `data`, where geocodeOutcomeOfError looks for it.
 */
const refused = (data: object) => geocodeOutcomeOfError({ data });

// After the outcome come the expected reason and the expected message. Both are null only where a
// city was found.
it.each<[string, GeocodeOutcome, string | null, string | null]>([
  ['a city', { kind: 'place', country: 'SY', city: 'حمص' }, null, null],
  ['a country alone', { kind: 'place', country: 'SY', city: null }, 'unknown', reader.cityUnknown],
  ['no answer', { kind: 'timeout' }, 'timeout', reader.cityUnknown],
  ['a failure', refused({ code: 'INTERNAL_SERVER_ERROR' }), 'error', reader.cityUnknown],
  [
    'too many tries, with the time to wait',
    refused({ code: 'TOO_MANY_REQUESTS', retryAfterSeconds: 90 }),
    'rate_limited',
    'كثرت محاولات تحديد المدينة من الموقع. اختاري المدينة بنفسك، أو حاولي مرة أخرى بعد دقيقتين.',
  ],
  [
    'too many tries',
    refused({ code: 'TOO_MANY_REQUESTS' }),
    'rate_limited',
    'كثرت محاولات تحديد المدينة من الموقع. اختاري المدينة بنفسك، أو انتظري قليلًا ثم حاولي مرة أخرى.',
  ],
])('says what to do after %s, if anything', (_name, outcome, reason, message) => {
  expect(geocodeFailureReason(outcome)).toBe(reason);
  expect(geocodeProblemMessage(outcome, reader)).toBe(message);
});

it('waits for a city until the timeout, and cancels the request then', async () => {
  const giveUp = vi.fn();
  const never = () => new Promise(() => {});
  // The request never settles, so the timer must win the race.
  expect(await settleGeocode(never, { timeoutMs: 5, onTimeout: giveUp })).toEqual({ kind: 'timeout' });
  expect(giveUp).toHaveBeenCalledOnce();

  // An empty city counts as unknown, so the outcome holds null instead of ''.
  const answer = async () => ({ country: 'SY', city: '' });
  expect(await settleGeocode(answer, { timeoutMs: 5, onTimeout: giveUp })).toEqual({
    kind: 'place',
    country: 'SY',
    city: null,
  });
  // Waits well past the 5 ms: a timer that had not been cleared would call giveUp a second time.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(giveUp).toHaveBeenCalledOnce();
});

it('writes names on a map in Arabic, and leaves its other texts', () => {
  // Carries a text size as well, which shows that the rest of the layout survives the replacement.
  const text = (type: string, field: unknown) => ({ type, layout: { 'text-field': field, 'text-size': 12 } });
  // A symbol layer whose field doesn't mention "name", such as a road number, keeps its text.
  const number = text('symbol', ['get', 'ref']);
  // Mentions a name but is no symbol layer, so it stays too.
  const other = text('line', '{name}');
  const { layers } = arabicLabels({ layers: [text('symbol', '{name:latin}'), number, other, { type: 'background' }] });
  expect(layers).toEqual([
    text('symbol', ['coalesce', ['get', 'name:ar'], ['get', 'name']]),
    number,
    other,
    { type: 'background' },
  ]);
});

// The raster source comes first in both rows that have sources: a vector one is preferred wherever
// it stands, and without one the first key is taken.
it.each<[string, Record<string, { type?: string }> | undefined, string | undefined]>([
  ['the first of vectors', { relief: { type: 'raster' }, streets: { type: 'vector' } }, 'streets'],
  ['the first of any', { relief: { type: 'raster' }, photos: { type: 'raster' } }, 'relief'],
  ['none', undefined, undefined],
])('takes as the source of streets %s', (_, sources, expected) => {
  expect(baseSourceId({ sources })).toBe(expected);
});
