import { afterEach, beforeEach } from 'vitest';
import { openBrowsers, testBrowsers } from './testBrowsers.ts';

const MOST_TEXT = 4000;

/** What was on the screens when a journey failed. Where only a busy machine was late, it won't fail again to be watched. */
const describeScreens = async () => {
  const pages = [...openBrowsers.keys()].flatMap((browser) => browser.pages());
  const screens = pages.map(async (page) => {
    const text = await page.innerText('body', { timeout: 5000 }).catch(String);
    return `${page.url()}\n${text.slice(-MOST_TEXT)}`;
  });
  return [...new Set([...openBrowsers.values()].flat()), ...(await Promise.all(screens))].join('\n\n');
};

// What is opened before the first test serves them all.
beforeEach(() => testBrowsers.clear());

afterEach(async ({ task }) => {
  if (task.result?.state === 'fail') console.log(await describeScreens());
  // Left open, they would go on downloading and drawing, and slow the next tests down.
  await Promise.all([...testBrowsers].map((browser) => browser.close()));
});
