import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type BrowserContextOptions, chromium } from 'playwright-core';

export const browserOptions = {
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
  // Otherwise the browser's error page for an absent server reloads by itself, over what the journey opens.
  args: ['--disable-background-networking', '--disable-auto-reload'],
};

/** `args` are those of the command line that starts the browser. */
export type BrowserOptions = BrowserContextOptions & { args?: string[] };

/** Choices of chrome://flags: "@2" is the third in its list, and the last in each of these lists turns something off. */
const TURNED_OFF = ['webui-omnibox-popup@2', 'webui-omnibox-aim-popup@2', 'webui-omnibox-full-popup@4'];

/**
 * Chromium draws the suggestions of its address bar in pages of their own, which take half of the work of each start. No
 * journey sees them. In a list of its own on the command line, this would replace the driver's.
 */
const spareSuggestions = (folder: string) => {
  mkdirSync(folder, { recursive: true });
  try {
    const state = JSON.stringify({ browser: { enabled_labs_experiments: TURNED_OFF } });
    writeFileSync(join(folder, 'Local State'), state, { flag: 'wx' });
  } catch {
    // The browser has run in this folder before, and knows.
  }
};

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
  spareSuggestions(folder);
  const { executablePath } = browserOptions;
  return chromium.launchPersistentContext(folder, { ...all, executablePath, args: [...browserOptions.args, ...args] });
};
