import { type BrowserContextOptions, chromium } from 'playwright-core';

export const browserOptions = {
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
  // Otherwise the browser's error page for an absent server reloads by itself, over what the journey opens.
  args: ['--disable-background-networking', '--disable-auto-reload'],
};

/** `args` are those of the command line that starts the browser. */
export type BrowserOptions = BrowserContextOptions & { args?: string[] };

/**
 * A browser with a folder of its own: a private window would open the clinic ten times slower. It is Chromium, unless
 * FIREFOX says where that is. HEADED=1 shows its windows.
 */
export const launchBrowser = async (folder: string, { args = [], ...options }: BrowserOptions) => {
  const { FIREFOX, HEADED } = process.env;
  const all = { locale: 'ar-SY', headless: !HEADED, ...options };
  if (FIREFOX) {
    const { launchFirefox } = await import('./launchFirefox.ts');
    return launchFirefox(folder, { ...all, executablePath: FIREFOX });
  }
  const { executablePath } = browserOptions;
  return chromium.launchPersistentContext(folder, { ...all, executablePath, args: [...browserOptions.args, ...args] });
};
