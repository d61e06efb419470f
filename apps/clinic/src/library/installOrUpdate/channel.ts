import { persistedDevice$ } from '../storage/persisted';
import { type ChannelBase, toChannelBase } from './channelBase';

export { toChannelBase };

export const toFullChannel = (base: ChannelBase): string => `play-${base}`;

export const PRODUCTION_CHANNEL = toFullChannel('production');

export const channel$ = persistedDevice$<string>('hotUpdaterChannel', '');

export const resolveChannel = (): string => channel$.peek() || PRODUCTION_CHANNEL;
