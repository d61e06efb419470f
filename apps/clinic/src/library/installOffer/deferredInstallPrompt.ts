import { observable } from '@legendapp/state';
import { createLogger } from '../logging/createLogger';

const logger = createLogger('deferredInstallPrompt');

type Outcome = 'accepted' | 'dismissed';
/** The event `beforeinstallprompt`, which only Chromium has. */
type InstallPromptEvent = Event & { prompt: () => Promise<unknown>; userChoice: Promise<{ outcome: Outcome }> };
type Listening = Pick<Window, 'addEventListener'>;

/** Whether `showInstallPrompt` can open the browser's dialog now. */
export const hasDeferredInstallPrompt$ = observable(false);
export const wasJustInstalled$ = observable(false);

let held: InstallPromptEvent | undefined;
let isCapturing = false;

const hold = (event: InstallPromptEvent | undefined) => {
  held = event;
  hasDeferredInstallPrompt$.set(event !== undefined);
};

/** Keeps `beforeinstallprompt` for `showInstallPrompt`: browsers fire it once, early, and not for late listeners. */
export const registerInstallPromptCapture = (page: Partial<Listening> = globalThis) => {
  if (isCapturing || !page.addEventListener) return;
  isCapturing = true;
  page.addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    hold(event as InstallPromptEvent);
  });
  page.addEventListener('appinstalled', () => {
    hold(undefined);
    wasJustInstalled$.set(true);
  });
};

export const showInstallPrompt = async (): Promise<Outcome | 'unavailable'> => {
  const event = held;
  if (!event) return 'unavailable';
  // A second call would be refused.
  hold(undefined);
  try {
    await event.prompt();
    return (await event.userChoice).outcome;
  } catch (error) {
    logger.error('Install prompt failed', error);
    return 'unavailable';
  }
};
