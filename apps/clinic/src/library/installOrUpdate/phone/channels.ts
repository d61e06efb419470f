import { updates } from '#/device/updates';
import { START_ENV } from '#/library/environment/buildSettings';
import { initialEnv, productionEnv } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { type ChannelBase, toChannelBase } from '../channelBase';

const logger = createLogger('HotUpdater');

export const { bundles } = updates;

/** Where bundles come from, whatever environment a tester has chosen: an application for one server asks that server. */
const { apiUrl } = START_ENV === 'build-time' ? initialEnv : productionEnv;

bundles.start({
  baseURL: `${apiUrl}/hot-updater`,
  onLaunch: (launch) => {
    if (launch.status === 'UNCHANGED') logger.log('launch: running bundle unchanged');
    else if (launch.status === 'UPDATE_APPLIED') logger.log('launch: update applied', launch);
    else logger.warn('launch: recovered from a crashed bundle', launch);
  },
  onError: (error) => logger.error('Hot Updater error', error),
});

/** Whether this copy was installed from its package, not from a store. */
export const IS_STANDALONE_BUILD = bundles.builtInChannel.startsWith('standalone');

/** A bundle fits only the kind of build that it was made for: each has channels of its own. */
const flavor = IS_STANDALONE_BUILD ? 'standalone' : 'play';

export const toFullChannel = (base: ChannelBase): string => `${flavor}-${base}`;

export const PRODUCTION_CHANNEL = toFullChannel('production');

const isFlavorChannel = (channel: string) => channel.startsWith(`${flavor}-`);

const normalise = (channel: string) => {
  const base = toChannelBase(channel);
  return base && toFullChannel(base);
};

/** The channel that this device follows; empty where nobody has chosen one, which means production. */
export const channel$ = persistedDevice$<string>('hotUpdaterChannel', normalise(bundles.channel()));

export const resolveChannel = (): string => normalise(channel$.peek()) || PRODUCTION_CHANNEL;

/** The channel that really runs: a chosen one counts only once it has brought a bundle. */
export const runningChannel = (): string => normalise(bundles.channel());

/** Leaves a channel of the other kind of build, which the updater remembers if that was installed here before. */
export const reconcileNativeChannel = async (): Promise<void> => {
  if (!bundles.isChannelSwitched() || isFlavorChannel(bundles.channel())) return;
  await bundles.resetChannel().catch((error) => logger.warn('The channel could not be reset', error));
};
