/*
 * Drives the gallery's week grid with mouse input and turns the frame times of each movement into
 * benchmark lines: the share of late frames and the longest one. A hook planted before the page
 * loads also counts the components that React draws, which is reported for dragging. The phases
 * run one after another on one page and share its mouse, so the button and the Control key are
 * released before the next phase starts.
 */
import type { BrowserContext } from 'playwright-core';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { type Watched, watchFrames } from './watchFrames.ts';

/** At 60 frames a second, one takes 16.7 ms. */
const IN_TIME_MS = 17;
/** One late frame is hardly seen, two are. */
const LONGEST_MS = 34;
/**
 * In percent: of 120 frames, it stands for 6 late ones.
 */
const LATE_LIMIT = 5;
const MOVEMENTS = 120;
const TURNS = 5;
const TURNED_MS = 600;

type Fiber = { child: Fiber | null; sibling: Fiber | null; alternate: Fiber | null; flags: number };

/** Stands in for React's developer tools, which hear of each commit. Only rendered components have the flag. */
const countDrawnComponents = () => {
  const DRAWN = 1;
  const watched = globalThis as Watched;
  watched.drawn = 0;
  const count = (first: Fiber | null) => {
    for (let fiber = first; fiber; fiber = fiber.sibling) {
      if (fiber.flags & DRAWN) watched.drawn++;
      // Where React skipped a subtree, both versions of the fiber share the same child, and flags
      // below it may be left from an earlier commit. Going in there would count components that
      // weren't drawn this time.
      if (fiber.child !== fiber.alternate?.child) count(fiber.child);
    }
  };
  Object.assign(watched, {
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot: (_renderer: number, root: { current: Fiber }) => count(root.current.child),
      onCommitFiberUnmount: () => {},
      onPostCommitFiberRoot: () => {},
    },
  });
};

const linesOf = (name: string, frames: readonly number[], lateLimit?: number): Line[] => {
  const late = frames.filter((ms) => ms > IN_TIME_MS);
  return [
    { name: `${name}: late frames`, unit: '%', limit: lateLimit, value: (100 * late.length) / frames.length },
    { name: `${name}: the longest frame`, unit: 'ms', limit: LONGEST_MS, value: Math.max(...frames) },
  ];
};

/** Times the frames of the calendar's grid with 600 items a week, while a mouse scrolls, drags and zooms. */
export const measureCalendar = async (context: BrowserContext): Promise<Line[]> => {
  const page = await context.newPage();
  await page.setViewportSize({ width: 1440, height: 900 });
  // React looks for the hook as it loads, so it has to be there before the page's own scripts run.
  await page.addInitScript(countDrawnComponents);
  await page.goto('/gallery');
  await page.getByTestId('week-amount-600').click();
  // Whatever else stands in the gallery would slow each frame down.
  await page.addStyleTag({ content: '[data-testid^=section-]:not([data-testid=section-week]) { display: none }' });
  await page.getByTestId('week-done').scrollIntoViewIfNeeded();
  await waitForRest(page);

  const { x, y, width, height } = (await page.getByTestId('week').boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const middle = { x: x + width / 2, y: y + height / 2 };
  const nextFrame = () => page.evaluate(() => new Promise(requestAnimationFrame));
  const moveOn = async (move: (step: number) => Promise<unknown>) => {
    for (let step = 0; step < MOVEMENTS; step++) {
      await move(step);
      await nextFrame();
    }
  };
  // The wheel turns 30 steps one way and 30 back: at 25 a step that makes 750, then 0 again, so
  // 120 steps add up to nothing.
  const thereAndBack = (step: number) => (step % 60 < 30 ? 1 : -1);
  await page.mouse.move(middle.x, middle.y);

  const idle = await watchFrames(page, () => moveOn(async () => {}));
  const scrolled = await watchFrames(page, () => moveOn((step) => page.mouse.wheel(0, 25 * thereAndBack(step))));

  // Pressed and released outside the watched span, so that the frames are those of the movement
  // alone.
  await page.mouse.down();
  // Over 120 steps the mouse goes 238 pixels to the left. Downwards it gets to 118 pixels, and
  // leaps back to the middle after 60 steps.
  const dragged = await watchFrames(page, () =>
    moveOn((step) => page.mouse.move(middle.x - 2 * step, middle.y + 2 * (step % 60))),
  );
  await page.mouse.up();

  const turned = await watchFrames(page, async () => {
    for (let turn = 0; turn < TURNS; turn++) {
      await page.getByTestId('week-next').click();
      await page.waitForTimeout(TURNED_MS);
    }
  });

  // Clicking the button took the mouse away from the middle of the grid, and the wheel acts on
  // what lies under the mouse.
  await page.mouse.move(middle.x, middle.y);
  await page.keyboard.down('Control');
  const zoomed = await watchFrames(page, () => moveOn((step) => page.mouse.wheel(0, -6 * thereAndBack(step))));
  await page.keyboard.up('Control');
  await page.close();

  return [
    // The baseline: it tells how busy the machine is.
    ...linesOf('nothing done', idle.frames),
    ...linesOf('a week of 600 items scrolled', scrolled.frames, LATE_LIMIT),
    ...linesOf('an item dragged', dragged.frames, LATE_LIMIT),
    { name: 'components drawn for each movement of it', unit: '', limit: 20, value: dragged.drawn / MOVEMENTS },
    ...linesOf('pages turned', turned.frames),
    ...linesOf('the grid zoomed', zoomed.frames),
  ];
};
