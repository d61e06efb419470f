/*
 * Describes the installed application and its device once, when the module is loaded. Expo's
 * constants supply most values, with fallbacks for those that are null; the updater supplies the
 * channel and the bundle's id.
 */
import type { DistributionVariant } from '@quorvelane/domain/clientCapabilities';
import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import {
  DeviceType,
  deviceType,
  deviceYearClass,
  isDevice,
  manufacturer,
  modelName,
  osName,
  osVersion,
  totalMemory,
} from 'expo-device';
import { Platform } from 'react-native';
import { hotUpdater } from '../updates/hotUpdater';
import type { DeviceDescription, Identity } from './Identity';

export type { DeviceDescription, Identity };

/**
 * `UNKNOWN` has no entry, so it ends as 'unknown', as does a type that is null.
 */
const kinds: Partial<Record<DeviceType, DeviceDescription['kind']>> = {
  [DeviceType.PHONE]: 'phone',
  [DeviceType.TABLET]: 'tablet',
  [DeviceType.DESKTOP]: 'computer',
  [DeviceType.TV]: 'tv',
};

/** As the installed application was built: script code that came later may have been made for another. */
const androidVariant = (): DistributionVariant => {
  // Without the updater there is no channel to tell the variants apart.
  if (!hotUpdater) return 'other';
  return hotUpdater.getDefaultChannel().startsWith('standalone') ? 'android-standalone' : 'android-play';
};

/**
 * Whatever isn't iOS counts as Android.
 */
const platform = Platform.OS === 'ios' ? 'ios' : 'android';
const version = nativeApplicationVersion ?? '0';
const build = nativeBuildVersion ?? '0';
const os = osName ?? 'Unknown';

/**
 * Without an updater, `bundle` is put together from version and build: "1.4.0" and "57" give
 * "1.4.0-57".
 */
export const identity: Identity = {
  platform,
  variant: platform === 'ios' ? 'ios' : androidVariant(),
  version,
  build,
  bundle: hotUpdater?.getBundleId() ?? `${version}-${build}`,
  device: {
    kind: kinds[deviceType ?? DeviceType.UNKNOWN] ?? 'unknown',
    vendor: manufacturer?.toLowerCase(),
    model: modelName ?? undefined,
    os,
    osVersion: osVersion ?? undefined,
    client: 'Quorvelane',
  },
  yearClass: deviceYearClass,
  memoryBytes: totalMemory,
  userAgent: `Quorvelane/${version} (${os} ${osVersion ?? ''}; ${modelName ?? 'Unknown'})`,
  isEmulator: platform === 'android' && !isDevice,
};
