import app from '../../../app.json';
import { describeBrowser } from './describeBrowser';
import type { DeviceDescription, Identity } from './Identity';

export type { DeviceDescription, Identity };

const { version } = app.expo;
const userAgent = globalThis.navigator?.userAgent ?? '';
/** A page that no build was made for, as in development, has none. */
const build = globalThis.document?.querySelector<HTMLMetaElement>('meta[name="quorvelane-build"]')?.content;
const bundle = build || version;

export const identity: Identity = {
  platform: 'web',
  variant: 'web',
  version,
  build: bundle,
  bundle,
  device: describeBrowser(userAgent),
  userAgent: `Quorvelane/${version} ${userAgent}`,
  isEmulator: false,
  pageOrigin: globalThis.location?.origin,
};
