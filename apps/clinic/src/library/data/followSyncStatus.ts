import { observe } from '@legendapp/state';
import type { SystemStatus } from './syncStatus';
import { system$ } from './system';

/** Calls the listener with each sync status of the current user's data system. Returns the function that ends this. */
export const followSyncStatus = (listener: (status: SystemStatus) => void): (() => void) =>
  observe((event) => {
    const system = system$.get();
    if (!system) return;
    const controller = new AbortController();
    event.onCleanup = () => controller.abort();
    // A system has no status before it is open.
    void system.initialised.then(() => {
      if (!controller.signal.aborted) system.listenToStatusChange(listener, controller.signal);
    });
  });
