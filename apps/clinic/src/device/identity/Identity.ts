import type { DistributionVariant } from '@quorvelane/domain/clientCapabilities';

export type DeviceDescription = {
  kind: 'phone' | 'tablet' | 'computer' | 'tv' | 'unknown';
  vendor?: string;
  model?: string;
  marketingName?: string;
  os: string;
  osVersion?: string;
  client: string;
  /** Of a browser. */
  clientVersion?: string;
};

export type Identity = {
  platform: 'android' | 'ios' | 'web';
  variant: DistributionVariant;
  version: string;
  /** The build number of the installed application. */
  build: string;
  /** The id of the script bundle that runs. */
  bundle: string;
  device: DeviceDescription;
  /** The year in which a device like this was a good one. Absent where it isn't known, as in browsers. */
  yearClass?: number | null;
  memoryBytes?: number | null;
  userAgent: string;
  /** Only the Android emulator: it reaches the machine it runs on by an address of its own. */
  isEmulator: boolean;
  /** Where the page came from; absent on phones. */
  pageOrigin?: string;
};
