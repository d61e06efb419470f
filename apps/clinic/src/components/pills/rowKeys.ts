import { nextInColumn } from '../nextInColumn';

type KeyPress = { key: string; preventDefault: () => void } & Record<'target' | 'currentTarget', unknown>;

/** For a search with a list below it, in any number of columns: the arrows lead from one to the next, and back. */
const arrowsAmong = (stops: string) => ({
  // In the capture phase, since text fields stop the event.
  onKeyDownCapture: (press: KeyPress) => {
    const next = nextInColumn(press, [...(press.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(stops)]);
    if (!next) return;
    press.preventDefault();
    next.focus();
  },
});

export const rowKeys = arrowsAmong('[role="searchbox"], [role="checkbox"]');
/** The same for results that are pressed, in a group of their own. */
export const resultKeys = arrowsAmong('[role="searchbox"], [role="group"] [role="button"]');
