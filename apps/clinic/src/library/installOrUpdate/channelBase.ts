/** What a channel offers, whichever build follows it. */
export type ChannelBase = 'beta' | 'production';

/** An empty text where the channel names neither. */
export const toChannelBase = (channel: string): ChannelBase | '' =>
  (channel.endsWith('beta') && 'beta') || (channel.endsWith('production') && 'production') || '';
