/*
 * Gives the centre of a control's box, or 0, 0 without one.
 */
import type { Locator } from 'playwright-core';

export const middleOf = async (control: Locator) => {
  const { x, y, width, height } = (await control.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  return { x: x + width / 2, y: y + height / 2 };
};
