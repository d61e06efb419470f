/** The part of a channel's name that all kinds of builds share. */
export type ChannelBase = 'beta' | 'production';

/** The base of a channel, or an empty text for an unknown name: anything may be stored, and is read at every start. */
export const toChannelBase = (channel: string): ChannelBase | '' =>
  (/beta$/.test(channel) && 'beta') || (/production$/.test(channel) && 'production') || '';
