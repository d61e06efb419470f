import { nextInColumn } from '../nextInColumn';

type KeyPress = { key: string; preventDefault: () => void } & Record<'target' | 'currentTarget', unknown>;

/** Moves the focus by arrow keys between a search field and the results below it, in any number of columns. */
const arrowsAmong = (stops: string) => ({
  // In the capture phase, since text fields stop the event.
  onKeyDownCapture: (press: KeyPress) => {
    const next = nextInColumn(press, [...(press.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(stops)]);
    if (!next) return;
    press.preventDefault();
    next.focus();
  },
});

/** For results that are checkboxes. */
export const rowKeys = arrowsAmong('[role="searchbox"], [role="checkbox"]');
/** For results that are buttons in a group. */
export const resultKeys = arrowsAmong('[role="searchbox"], [role="group"] [role="button"]');
