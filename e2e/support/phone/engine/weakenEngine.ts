import type { PhoneGlobal, System } from '../phone.types.ts';

/*
 * The phones run Hermes, of React Native 0.85, and the tests Node's engine, which can more. This is the one list of
 * what Hermes lacks or does otherwise: what a journey would not notice without it fails on every phone.
 */

/** What Hermes lacks, under its owner. `Iterator` itself is removed last, after its methods. */
const MISSING: Readonly<Record<string, readonly string[]>> = {
  'Array.prototype': ['toSorted'],
  Array: ['fromAsync'],
  'Set.prototype': [
    'difference',
    'intersection',
    'isDisjointFrom',
    'isSubsetOf',
    'isSupersetOf',
    'symmetricDifference',
    'union',
  ],
  Map: ['groupBy'],
  Object: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  'Intl.DateTimeFormat.prototype': ['formatRange', 'formatRangeToParts'],
  'Intl.NumberFormat.prototype': ['formatRange', 'formatRangeToParts'],
  Intl: [
    'DisplayNames',
    'DurationFormat',
    'ListFormat',
    'Locale',
    'PluralRules',
    'RelativeTimeFormat',
    'Segmenter',
    'supportedValuesOf',
  ],
  'Iterator.prototype': [
    'drop',
    'every',
    'filter',
    'find',
    'flatMap',
    'forEach',
    'map',
    'reduce',
    'some',
    'take',
    'toArray',
  ],
  globalThis: ['Atomics', 'FinalizationRegistry', 'Iterator', 'SharedArrayBuffer', 'Temporal', 'WebAssembly'],
};

/** On Apple's systems Hermes writes numbers with their formatter, which gives no parts. */
const MISSING_ON_IOS: typeof MISSING = { 'Intl.NumberFormat.prototype': ['formatToParts'] };

const remove = (global: PhoneGlobal, missing: typeof MISSING) => {
  for (const [path, names] of Object.entries(missing)) {
    const owner = path
      .split('.')
      .reduce<Record<string, unknown> | undefined>(
        (found, name) => found?.[name] as Record<string, unknown> | undefined,
        global,
      );
    for (const name of names) if (owner && name in owner) delete owner[name];
  }
};

/**
 * Hermes reckons the local time of every year with today's offset from UTC, and writes it with the one of that year. So
 * the process runs in a zone that has today's offset for ever, and only what is written is in the real one.
 */
const writeInZone = (global: PhoneGlobal, timeZone: string) => {
  const inZone = (options?: Intl.DateTimeFormatOptions) => ({ ...options, timeZone: options?.timeZone ?? timeZone });
  global.Intl.DateTimeFormat = new Proxy(global.Intl.DateTimeFormat, {
    construct: (target, [locales, options]) => new target(locales, inZone(options)),
    apply: (target, _, [locales, options]) => target(locales, inZone(options)),
  });
  const dates = global.Date.prototype;
  for (const name of ['toLocaleString', 'toLocaleDateString', 'toLocaleTimeString'] as const) {
    const write = dates[name];
    dates[name] = function (locales?: Intl.LocalesArgument, options?: Intl.DateTimeFormatOptions) {
      return write.call(this, locales, inZone(options));
    };
  }
};

/** On Apple's systems these have no effect on numbers, and neither has the numbering system of a language tag. */
const IGNORED_ON_IOS = { notation: undefined, compactDisplay: undefined, signDisplay: undefined };

const writeNumbersAsApple = (global: PhoneGlobal) => {
  const withoutDigits = (locales?: string | string[]) =>
    [locales ?? []].flat().map((locale) => locale.replace(/-u-nu-[a-z]+/, ''));
  const plain = (options?: Intl.NumberFormatOptions) => ({ ...options, ...IGNORED_ON_IOS, numberingSystem: undefined });
  global.Intl.NumberFormat = new Proxy(global.Intl.NumberFormat, {
    construct: (target, [locales, options]) => new target(withoutDigits(locales), plain(options)),
    apply: (target, _, [locales, options]) => target(withoutDigits(locales), plain(options)),
  });
  global.Number.prototype.toLocaleString = function (locales, options) {
    return new global.Intl.NumberFormat(locales as string, options).format(Number(this));
  };
};

/** Leaves an engine only what the one of phones can. */
export const weakenEngine = (global: PhoneGlobal, system: System, timeZone: string): void => {
  remove(global, MISSING);
  writeInZone(global, timeZone);
  if (system === 'ios') {
    remove(global, MISSING_ON_IOS);
    writeNumbersAsApple(global);
  }
};
