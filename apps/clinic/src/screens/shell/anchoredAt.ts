export type AnchoredAt = (screen: string) => { anchor: string } | undefined;

/** Settings of a layout: the screen that lies beneath when another one is opened from outside, so that "back" leads there. */
export const anchoredAt: AnchoredAt = (screen) => ({ anchor: screen });
