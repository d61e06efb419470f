import { observe } from '@legendapp/state';
import type { SystemStatus } from './syncStatus';
import { system$ } from './system';

/** Tells every status of the data system that is open, also after a change of user. Returns what ends it. */
export const followSyncStatus = (listener: (status: SystemStatus) => void): (() => void) =>
  observe((event) => {
    const system = system$.get();
    if (!system) return;
    const controller = new AbortController();
    event.onCleanup = () => controller.abort();
    // Before it is open, it has none to tell.
    void system.initialised.then(() => {
      if (!controller.signal.aborted) system.listenToStatusChange(listener, controller.signal);
    });
  });
