/** What a channel offers, whichever build follows it. */
export type ChannelBase = 'beta' | 'production';

/** An empty text where the channel names neither. Read at every start: what else may be stored there is no channel. */
export const toChannelBase = (channel: string): ChannelBase | '' =>
  (/beta$/.test(channel) && 'beta') || (/production$/.test(channel) && 'production') || '';
