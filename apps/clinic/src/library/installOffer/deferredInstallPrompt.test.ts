/*
 * Plays the browser's install events on a bare `EventTarget` and checks when the prompt can be
 * shown, what it answers and when it is dropped.
 */
import { beforeEach, expect, it, vi } from 'vitest';

type Module = typeof import('./deferredInstallPrompt');
let install: Module;
let page: EventTarget;
beforeEach(async () => {
  // The held event and the capturing flag live in module variables. Without a fresh import,
  // registering would return early and the new page would have no listeners.
  vi.resetModules();
  install = await import('./deferredInstallPrompt');
  page = new EventTarget();
  install.registerInstallPromptCapture(page as Window);
  install.registerInstallPromptCapture(page as Window);
});

const offer = (prompt: () => Promise<void> = vi.fn()) => {
  // Only a cancelable event reports `defaultPrevented` after `preventDefault`.
  const event = new Event('beforeinstallprompt', { cancelable: true });
  page.dispatchEvent(Object.assign(event, { prompt, userChoice: Promise.resolve({ outcome: 'accepted' }) }));
  return event;
};

it('keeps the browser’s install prompt, and shows it once', async () => {
  expect(await install.showInstallPrompt()).toBe('unavailable');
  const prompt = vi.fn(async () => {});
  expect(offer(prompt).defaultPrevented).toBe(true);
  expect(install.hasDeferredInstallPrompt$.peek()).toBe(true);

  // Both calls start before either is awaited. The first takes the event synchronously, so the
  // second finds none.
  const answers = [install.showInstallPrompt(), install.showInstallPrompt()];
  expect(install.hasDeferredInstallPrompt$.peek()).toBe(false);
  expect(await Promise.all(answers)).toEqual(['accepted', 'unavailable']);
  expect(prompt).toHaveBeenCalledOnce();

  offer();
  expect(install.hasDeferredInstallPrompt$.peek()).toBe(true);
});

it('offers nothing more once the application is installed', async () => {
  offer();
  page.dispatchEvent(new Event('appinstalled'));
  expect(install.wasJustInstalled$.peek()).toBe(true);
  expect(await install.showInstallPrompt()).toBe('unavailable');
});

it('reports "unavailable" when the browser refuses to show its prompt', async () => {
  offer(() => Promise.reject(new Error('needs a press')));
  expect(await install.showInstallPrompt()).toBe('unavailable');
  // The event is let go before `prompt` is called, so a refused one isn't offered again.
  expect(install.hasDeferredInstallPrompt$.peek()).toBe(false);
});
