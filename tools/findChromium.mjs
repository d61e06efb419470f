/*
 * Finds a Chromium for the browser journeys and returns its path. It looks on the machine first,
 * installs one through apt where the process is root, looks again, and otherwise throws with
 * advice.
 */
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { canRun, run, step } from './run.mjs';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const applications = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
];

/**
 * `CHROMIUM` wins if that path exists. Then folders count before names: with `/a:/b`, `/a/chrome`
 * is taken before `/b/chromium`.
 */
const look = () =>
  [
    process.env.CHROMIUM,
    ...(process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name))),
    ...applications,
  ].find((path) => path && existsSync(path));

/** The browser for the journeys; installs the system's own where that is possible without asking. */
export const findChromium = async () => {
  const found = look();
  if (found) return found;
  // Windows has no `getuid`; the optional call then gives undefined, and nothing is installed.
  if (process.getuid?.() === 0 && (await canRun('apt-get'))) {
    await step('Installing Chromium', async () => {
      await run('apt-get', ['update', '-qq']);
      await run('apt-get', ['install', '-y', '-qq', 'chromium']);
    });
    const installed = look();
    if (installed) return installed;
  }
  throw new Error(
    'The browser journeys need Chromium. Install it ("sudo apt-get install chromium", "brew install --cask chromium"), or name one in CHROMIUM.',
  );
};
