import { persistedDevice$ } from '../storage/persisted';
import { type ChannelBase, toChannelBase } from './channelBase';
import { DEFAULT_CHANNEL } from './web/webOtaClient';

export { toChannelBase };

/** Phones have a channel for each kind of build; web pages are of one kind, so the base is the whole name. */
export const toFullChannel = (base: ChannelBase): string => base;

export const PRODUCTION_CHANNEL: string = DEFAULT_CHANNEL;

/** Empty until somebody chooses one. */
export const channel$ = persistedDevice$<string>('hotUpdaterChannel', '');

export const resolveChannel = (): string => toChannelBase(channel$.peek()) || PRODUCTION_CHANNEL;
