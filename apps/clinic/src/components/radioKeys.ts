type KeyPress = { key: string; preventDefault: () => void; target: unknown; currentTarget: unknown };

const steps: Record<string, number> = { ArrowDown: 1, ArrowLeft: 1, ArrowUp: -1, ArrowRight: -1 };

/**
 * For the group around radio buttons or tabs: Tab reaches it once, and the arrows move within it. By default the
 * reached one is chosen at once, as readers of a screen expect.
 */
export const radioKeys = ({ isChosenAtOnce = true, role = 'radio' } = {}) => ({
  onKeyDown: (press: KeyPress) => {
    const step = steps[press.key];
    const group = press.currentTarget as HTMLElement;
    const radios = [...group.querySelectorAll<HTMLElement>(`[role="${role}"]:not([aria-disabled="true"])`)];
    const place = radios.indexOf(press.target as HTMLElement);
    if (!step || place < 0) return;
    press.preventDefault();
    const next = radios.at((place + step) % radios.length);
    next?.focus();
    if (isChosenAtOnce) next?.click();
  },
});

/** Only one radio of a group is a stop for Tab: the chosen one, or the first. */
export const radioTabIndex = (isChosen: boolean, isFirst: boolean, hasChoice: boolean) =>
  isChosen || (isFirst && !hasChoice) ? 0 : -1;
