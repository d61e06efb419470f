import type { BrowserContext } from 'playwright-core';

/** The process of a Chromium, which is the parent of its others. */
export const processIdOf = async (context: BrowserContext): Promise<number> => {
  const session = await context.browser()?.newBrowserCDPSession();
  const { processInfo } = (await session?.send('SystemInfo.getProcessInfo')) ?? { processInfo: [] };
  return processInfo.find(({ type }) => type === 'browser')?.id ?? 0;
};
