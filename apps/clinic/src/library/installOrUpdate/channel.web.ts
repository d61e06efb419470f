import { persistedDevice$ } from '../storage/persisted';
import { type ChannelBase, toChannelBase } from './channelBase';
import { DEFAULT_CHANNEL } from './web/webOtaClient';

export { toChannelBase };

/** A page has no flavours: its channel is the base alone. */
export const toFullChannel = (base: ChannelBase): string => base;

export const PRODUCTION_CHANNEL: string = DEFAULT_CHANNEL;

/** Empty until somebody chooses one. */
export const channel$ = persistedDevice$<string>('hotUpdaterChannel', '');

export const resolveChannel = (): string => toChannelBase(channel$.peek()) || PRODUCTION_CHANNEL;
