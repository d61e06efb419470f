/*
 * Describes the web application and its browser once, when the module is loaded. Browser globals
 * are read so that a missing one yields a fallback or undefined.
 */
import app from '../../../app.json';
import { describeBrowser } from './describeBrowser';
import type { DeviceDescription, Identity } from './Identity';

export type { DeviceDescription, Identity };

const { version } = app.expo;
const userAgent = globalThis.navigator?.userAgent ?? '';
/** A page that no build was made for, as in development, has none. */
const build = globalThis.document?.querySelector<HTMLMetaElement>('meta[name="quorvelane-build"]')?.content;
/**
 * An empty `content` falls back to the version too, which `??` would not do.
 */
const bundle = build || version;

/**
 * `deviceMemory` counts in GiB: 8 becomes 8589934592 bytes.
 */
const GIB = 2 ** 30;
/** Only Chromium tells it. */
const { deviceMemory } = (globalThis.navigator ?? {}) as { deviceMemory?: number };

export const identity: Identity = {
  platform: 'web',
  variant: 'web',
  version,
  build: bundle,
  bundle,
  device: describeBrowser(userAgent),
  memoryBytes: deviceMemory && deviceMemory * GIB,
  userAgent: `Quorvelane/${version} ${userAgent}`,
  isEmulator: false,
  pageOrigin: globalThis.location?.origin,
};
