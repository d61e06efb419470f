const RGB = /^rgb\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*\)$/;

type Channels = readonly [red: number, green: number, blue: number];
export const WHITE: Channels = [255, 255, 255];
export const BLACK: Channels = [0, 0, 0];

/** Lightens or darkens a colour that is written as rgb(…); any other stays as it is. */
export const mixRgb = (color: string, target: Channels, amount: number): string => {
  const channels = RGB.exec(color)?.slice(1).map(Number);
  if (!channels) return color;
  const mixed = channels.map((channel, place) => Math.round(channel + ((target[place] ?? 0) - channel) * amount));
  return `rgb(${mixed.join(', ')})`;
};
