import type { Locator } from 'playwright-core';
import { expect } from 'vitest';

/** Where a part of the page stands, once nothing moves it any more. */
export const restingTopOf = async (part: Locator): Promise<number> => {
  let top: number | undefined;
  const isAtRest = async () => {
    const before = top;
    top = (await part.boundingBox())?.y;
    return top !== undefined && top === before;
  };
  await expect.poll(isAtRest, { interval: 200 }).toBe(true);
  return top ?? 0;
};
