import type { DeviceDescription } from './Identity';

type Rule = readonly [pattern: RegExp, name: string];

// The first match counts: most browsers also carry the names of those before them.
const browsers: readonly Rule[] = [
  [/\bEdg(e|A|iOS)?\//, 'Edge'],
  [/\bOPR\/|\bOpera\b/, 'Opera'],
  [/\bSamsungBrowser\//, 'Samsung Internet'],
  [/\b(Firefox|FxiOS)\//, 'Firefox'],
  [/\b(Chrome|CriOS)\//, 'Chrome'],
  [/\bSafari\//, 'Safari'],
];
const systems: readonly Rule[] = [
  [/Windows/, 'Windows'],
  [/iPhone|iPad/, 'iOS'],
  [/Android/, 'Android'],
  [/CrOS/, 'Chrome OS'],
  [/Mac OS X/, 'macOS'],
  [/Linux/, 'Linux'],
];

const find = (rules: readonly Rule[], text: string) => rules.find(([pattern]) => pattern.test(text))?.[1] ?? 'Unknown';

const kindOf = (userAgent: string): DeviceDescription['kind'] => {
  if (/iPad|Android(?!.*Mobile)/.test(userAgent)) return 'tablet';
  if (/iPhone|Mobile/.test(userAgent)) return 'phone';
  return find(systems, userAgent) === 'Unknown' ? 'unknown' : 'computer';
};

export const describeBrowser = (userAgent: string): DeviceDescription => ({
  kind: kindOf(userAgent),
  vendor: /iPhone|iPad|Macintosh/.test(userAgent) ? 'apple' : undefined,
  os: find(systems, userAgent),
  client: find(browsers, userAgent),
});
