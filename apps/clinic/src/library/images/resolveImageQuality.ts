/*
 * Picks a compression quality from the device's tier, settled once when the module loads, and from
 * the network, which is asked at each call.
 */
import { identity } from '#/device/identity';
import { network } from '#/device/network';

const GIB = 1_073_741_824;

/** The quality, of 100, with which the server compresses pictures for this device. */
const QUALITIES = {
  high: { cellular: 65, other: 80 },
  mid: { cellular: 50, other: 65 },
  low: { cellular: 50, other: 50 },
};

type Hardware = Pick<typeof identity, 'yearClass' | 'memoryBytes'>;

export const deviceTierOf = ({ yearClass, memoryBytes }: Hardware): keyof typeof QUALITIES => {
  if (!yearClass) return 'mid';
  // Unknown memory counts as 0, so only the year can help: a device of 2020 without a figure is
  // "low", one of 2022 still "high".
  const memory = (memoryBytes ?? 0) / GIB;
  if (yearClass >= 2022 || memory >= 6) return 'high';
  return yearClass >= 2019 && memory >= 3 ? 'mid' : 'low';
};

const qualities = QUALITIES[deviceTierOf(identity)];

export const resolveImageQuality = async (): Promise<number> => {
  const { isCellular } = await network.read();
  return isCellular ? qualities.cellular : qualities.other;
};
