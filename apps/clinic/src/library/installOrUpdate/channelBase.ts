/** The part of a channel's name that all kinds of builds share. */
export type ChannelBase = 'beta' | 'production';

/** An empty text where the channel names neither: anything may be stored there, and it is read at every start. */
export const toChannelBase = (channel: string): ChannelBase | '' =>
  (/beta$/.test(channel) && 'beta') || (/production$/.test(channel) && 'production') || '';
