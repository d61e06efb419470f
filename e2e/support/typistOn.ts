import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';

const KEY_CODES = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Escape: 27,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Delete: 46,
};
const MODIFIERS = { Alt: 1, Control: 2, Shift: 8 };

type KeyName = keyof typeof KEY_CODES;
const isKeyName = (name: string): name is KeyName => Object.hasOwn(KEY_CODES, name);

type Stroke = { key: string; code?: string; text?: string; windowsVirtualKeyCode: number; modifiers?: number };

/** "Tab" and "Alt+ArrowDown" are keys; anything else is text, one key a character. */
const toStrokes = (keys: string): Stroke[] => {
  const names = keys.split('+');
  const name = names.pop() ?? '';
  if (!isKeyName(name)) return [...keys].map((key) => ({ key, text: key, windowsVirtualKeyCode: codeOf(key) }));
  const modifiers = names.reduce((sum, modifier) => sum + MODIFIERS[modifier as keyof typeof MODIFIERS], 0);
  const text = name === 'Enter' ? '\r' : undefined;
  return [{ key: name, code: name, text, windowsVirtualKeyCode: KEY_CODES[name], modifiers }];
};
const codeOf = (character: string) => (/[ \da-z]/i.test(character) ? character.toUpperCase().charCodeAt(0) : 0);

/** From 0 up to 1, the same for each run with the same seed. */
const makeRandom = (seed: number) => {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
    return state / 2 ** 32;
  };
};

/** Keeps the page busy for a quarter of a second whenever the focus has moved, before any component hears of it. */
const holdUpFocus = () => {
  addEventListener(
    'focusin',
    () => {
      const end = performance.now() + 250;
      while (performance.now() < end);
    },
    true,
  );
};

type Conditions = {
  /** How many times slower the processor is: 6 is an old computer at a reception. */
  slowdown?: number;
  /** The page is busy for a quarter of a second at the worst moments: whenever the focus moves. */
  isBusy?: boolean;
  /** All keys come in one go, faster than any form opens. */
  isInOneGo?: boolean;
  /** Another number gives other times between the keys; the same one repeats a failure. */
  seed?: number;
};

/**
 * Someone who types without looking: each key comes 60 to 110 ms after the last one, whatever the page does meanwhile.
 * Playwright's own `keyboard` waits for the page after each key, and so never meets one that is late.
 *
 *     const type = await typistOn(page, { slowdown: 6 });
 *     await type('سناء', 'Tab', 'القباني', 'Alt+ArrowDown');
 *
 * It resolves when the last key was sent, not when the page has answered. Only Chromium can do this.
 */
export const typistOn = async (
  page: Page,
  { slowdown = 1, isBusy = false, isInOneGo = false, seed = 1 }: Conditions = {},
) => {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  if (isBusy) await page.evaluate(holdUpFocus);
  const random = makeRandom(seed);
  return async (...keys: string[]) => {
    for (const stroke of keys.flatMap(toStrokes)) {
      const interval = isInOneGo ? 0 : 60 + 50 * random();
      // A page that is closed by a key never answers it.
      session
        .send('Input.dispatchKeyEvent', { type: stroke.text ? 'keyDown' : 'rawKeyDown', ...stroke })
        .catch(() => {});
      await setTimeout(interval / 2);
      session.send('Input.dispatchKeyEvent', { ...stroke, type: 'keyUp', text: undefined }).catch(() => {});
      await setTimeout(interval / 2);
    }
  };
};
