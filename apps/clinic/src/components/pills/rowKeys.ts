type KeyPress = { key: string; preventDefault: () => void } & Record<'target' | 'currentTarget', unknown>;

const directions: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/** For a search with a list below it, in any number of columns: the arrows lead from one to the next, and back. */
const arrowsAmong = (stops: string) => ({
  // In the capture phase, since text fields stop the event.
  onKeyDownCapture: (press: KeyPress) => {
    const direction = directions[press.key];
    if (!direction) return;
    const from = (press.target as HTMLElement).getBoundingClientRect();
    const [next] = [...(press.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(stops)]
      .map((element) => {
        const { top, right } = element.getBoundingClientRect();
        return { element, away: (top - from.top) * direction, aside: Math.abs(right - from.right) };
      })
      .filter(({ away }) => away > 1)
      .sort((one, other) => one.away - other.away || one.aside - other.aside);
    if (!next) return;
    press.preventDefault();
    next.element.focus();
  },
});

export const rowKeys = arrowsAmong('[role="searchbox"], [role="checkbox"]');
/** The same for results that are pressed, in a group of their own. */
export const resultKeys = arrowsAmong('[role="searchbox"], [role="group"] [role="button"]');
