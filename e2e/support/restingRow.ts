import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** A place between the toolbar and whatever stands at the foot of a phone, and beside the controls of a row. */
const [X, Y] = [100, 450];

const rowAt = (page: Page) =>
  page.evaluate(
    ([x = 0, y = 0]) => {
      const row = document.elementFromPoint(x, y)?.closest('a');
      return row && { text: row.textContent, y: row.getBoundingClientRect().y };
    },
    [X, Y],
  );

/**
 * The row of a list in the middle of a phone, once the list has come to rest after somebody scrolled.
 *
 *     const row = await restingRow(page);
 *     await row.open();
 *     // ... and back
 *     await row.isWhereItWas();
 */
export const restingRow = async (page: Page) => {
  let place: Awaited<ReturnType<typeof rowAt>>;
  const isAtRest = async () => {
    const before = place;
    place = await rowAt(page);
    return place?.text !== undefined && place.text === before?.text && place.y === before.y;
  };
  await expect.poll(isAtRest, { interval: 300 }).toBe(true);
  // To the pixel: the browser scrolls by fractions of one.
  const distance = async () => {
    const row = await rowAt(page);
    return row?.text === place?.text ? Math.abs((row?.y ?? 0) - (place?.y ?? 0)) : Number.POSITIVE_INFINITY;
  };
  return {
    open: () => page.mouse.click(X, Y),
    isWhereItWas: () => expect.poll(distance).toBeLessThanOrEqual(1),
  };
};
