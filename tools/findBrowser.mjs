import { existsSync, readFileSync, realpathSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { canRun, run, step } from './run.mjs';

const browsers = {
  Chromium: {
    setting: 'CHROMIUM',
    // The first is Chromium without windows, which takes a quarter less of the machine.
    names: [
      'chromium-headless-shell',
      'chromium',
      'chromium-browser',
      'google-chrome',
      'google-chrome-stable',
      'chrome',
    ],
    applications: [
      '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
      '/Applications/Chromium.app/Contents/MacOS/Chromium',
    ],
    debian: 'chromium-headless-shell',
    homebrew: 'chromium',
  },
  Firefox: {
    setting: 'FIREFOX',
    names: ['firefox-esr', 'firefox'],
    applications: ['/Applications/Firefox.app/Contents/MacOS/firefox'],
    debian: 'firefox-esr',
    homebrew: 'firefox',
  },
};

const SCRIPT_LIMIT_BYTES = 10_000;

/**
 * Ubuntu's own browsers are Snaps, some behind a script. They have another folder for temporary files, and would see
 * nothing of what journeys prepare there.
 */
const isSnap = (path) =>
  realpathSync(path).endsWith('/bin/snap') ||
  (statSync(path).size < SCRIPT_LIMIT_BYTES && readFileSync(path, 'utf8').includes('/snap/bin/'));

const look = ({ setting, names, applications }) => {
  const chosen = process.env[setting];
  if (chosen && existsSync(chosen)) return chosen;
  const folders = (process.env.PATH ?? '').split(delimiter);
  return [...folders.flatMap((folder) => names.map((name) => join(folder, name))), ...applications].find(
    (path) => existsSync(path) && !isSnap(path),
  );
};

/**
 * The browser for the journeys, as the environment variable that names it: `{ CHROMIUM: '/usr/bin/chromium' }`. Where
 * none is found, it is installed if that is possible without asking.
 */
export const findBrowser = async (name) => {
  const browser = browsers[name];
  const { setting, debian, homebrew } = browser;
  const found = look(browser);
  if (found) return { [setting]: found };
  if (process.getuid?.() === 0 && (await canRun('apt-get'))) {
    await step(`Installing ${name}`, async () => {
      await run('apt-get', ['update', '-qq']);
      await run('apt-get', ['install', '-y', '-qq', debian]);
    });
    const installed = look(browser);
    if (installed) return { [setting]: installed };
  }
  throw new Error(
    `The browser journeys need ${name}. Install it ("sudo apt-get install ${debian}", "brew install --cask ${homebrew}"), or name one in ${setting}. A Snap can't be used.`,
  );
};
