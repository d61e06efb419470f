const mouse = () => globalThis.matchMedia?.('(hover: hover) and (pointer: fine)');

export const hasMouse = () => mouse()?.matches ?? false;

/** Calls the listener when a mouse comes or goes; returns the remover. */
export const followMouse = (listener: (hasMouse: boolean) => void) => {
  const query = mouse();
  const notify = (event: { matches: boolean }) => listener(event.matches);
  query?.addEventListener('change', notify);
  return () => query?.removeEventListener('change', notify);
};
