import type { DeviceDescription } from './Identity';

type Rule = readonly [pattern: RegExp, name: string];

// The first match counts: most browsers also carry the names of those before them.
const browsers: readonly Rule[] = [
  [/\bEdgA?\//, 'Edge'],
  [/\bOPR\/|\bOpera\b/, 'Opera'],
  [/\bSamsungBrowser\//, 'Samsung Internet'],
  [/\b(Firefox|FxiOS)\//, 'Firefox'],
  [/\b(Chrome|CriOS)\//, 'Chrome'],
  // What follows "Safari" itself is no version of it.
  [/\bVersion\/(?=.*\bSafari\/)|\bSafari(?=\/)/, 'Safari'],
];
/** Edge on iPhones is told from Safari only where people have to recognise their device. */
const known: readonly Rule[] = [[/\bEdgiOS\//, 'Edge'], ...browsers];
const systems: readonly Rule[] = [
  [/Windows/, 'Windows'],
  [/iPad/, 'iPadOS'],
  [/iPhone/, 'iOS'],
  [/Android/, 'Android'],
  [/CrOS/, 'Chrome OS'],
  [/Mac OS X/, 'macOS'],
  [/Linux/, 'Linux'],
];

const find = (rules: readonly Rule[], text: string) => rules.find(([pattern]) => pattern.test(text))?.[1];

export const detectBrowserName = (userAgent: string | null | undefined) => find(browsers, userAgent ?? '') ?? null;

const kindOf = (userAgent: string): DeviceDescription['kind'] => {
  if (/iPad|Android(?!.*Mobile)/.test(userAgent)) return 'tablet';
  if (/iPhone|Mobile/.test(userAgent)) return 'phone';
  return find(systems, userAgent) ? 'computer' : 'unknown';
};

/** What follows the browser's name. */
const versionOf = (userAgent: string) => {
  const pattern = known.find(([name]) => name.test(userAgent))?.[0];
  return pattern && /^\d+/.exec(userAgent.replace(new RegExp(`^.*?(${pattern.source})`), ''))?.[0];
};

/** Browsers tell their own version truthfully, but no longer that of the system. */
export const describeBrowser = (userAgent: string): DeviceDescription => ({
  kind: kindOf(userAgent),
  vendor: /iPhone|iPad|Macintosh/.test(userAgent) ? 'apple' : undefined,
  os: find(systems, userAgent) ?? 'Unknown',
  client: find(known, userAgent) ?? 'Unknown',
  clientVersion: versionOf(userAgent),
});
