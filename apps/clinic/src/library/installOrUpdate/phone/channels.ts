import { updates } from '#/device/updates';
import { productionEnv } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { type ChannelBase, toChannelBase } from '../channelBase';

const logger = createLogger('HotUpdater');

export const { bundles } = updates;

bundles.start({
  // Bundles of released applications come from one place, whatever environment a tester has chosen.
  baseURL: `${productionEnv.apiUrl}/hot-updater`,
  onLaunch: (launch) => {
    if (launch.status === 'UNCHANGED') logger.log('launch: running bundle unchanged');
    else if (launch.status === 'UPDATE_APPLIED') logger.log('launch: update applied', launch);
    else logger.warn('launch: recovered from a crashed bundle', launch);
  },
  onError: (error) => logger.error('Hot Updater error', error),
});

/** This copy came from no store. */
export const IS_STANDALONE_BUILD = bundles.builtInChannel.startsWith('standalone');

/** A bundle fits only the kind of build that it was made for: each has channels of its own. */
const flavour = IS_STANDALONE_BUILD ? 'standalone' : 'play';

export const toFullChannel = (base: ChannelBase): string => `${flavour}-${base}`;

export const PRODUCTION_CHANNEL = toFullChannel('production');

const isFlavorChannel = (channel: string) => channel.startsWith(`${flavour}-`);

const normalise = (channel: string) => {
  const base = toChannelBase(channel);
  return base && toFullChannel(base);
};

/** What this device follows. Empty where nobody has chosen, which means production. */
export const channel$ = persistedDevice$<string>('hotUpdaterChannel', normalise(bundles.channel()));

export const resolveChannel = (): string => normalise(channel$.peek()) || PRODUCTION_CHANNEL;

/** The channel that really runs: a chosen one counts only once it has brought a bundle. */
export const runningChannel = (): string => normalise(bundles.channel());

/** The updater may remember a channel of the other kind of build, which was installed here before. */
export const reconcileNativeChannel = async (): Promise<void> => {
  if (!bundles.isChannelSwitched() || isFlavorChannel(bundles.channel())) return;
  await bundles.resetChannel().catch((error) => logger.warn('The channel could not be reset', error));
};
