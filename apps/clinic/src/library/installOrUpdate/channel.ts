export { toChannelBase } from './channelBase';
export { channel$, PRODUCTION_CHANNEL, resolveChannel, toFullChannel } from './phone/channels';
