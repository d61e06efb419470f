import { nextInColumn } from './nextInColumn';

type Targets = { target: unknown; currentTarget: unknown };
type KeyPress = Targets & { key: string; preventDefault: () => void };

/** The enabled radios of the group; none on phones, where the system itself handles the keyboard. */
const radiosIn = ({ currentTarget }: Targets, role: string) => [
  ...((currentTarget as Partial<HTMLElement>).querySelectorAll?.<HTMLElement>(
    `[role="${role}"]:not([aria-disabled="true"])`,
  ) ?? []),
];

const steps: Record<string, number> = { ArrowDown: 1, ArrowLeft: 1, ArrowUp: -1, ArrowRight: -1 };

/**
 * For the group around radio buttons or tabs: Tab reaches it once, and the arrows move within it. By default, a
 * radio that is reached is also chosen, as users of screen readers expect.
 */
export const radioKeys = ({ isChosenAtOnce = true, role = 'radio' } = {}) => ({
  onKeyDown: (press: KeyPress) => {
    const step = steps[press.key];
    const radios = radiosIn(press, role);
    const place = radios.indexOf(press.target as HTMLElement);
    if (!step || place < 0) return;
    press.preventDefault();
    const next = nextInColumn(press, radios) ?? radios.at((place + step) % radios.length);
    next?.focus();
    if (isChosenAtOnce) next?.click();
  },
  // A radio that has the focus without being chosen becomes the tab stop, so that Tab leaves the group from there.
  ...(!isChosenAtOnce && {
    onFocus: (event: Targets) => {
      for (const radio of radiosIn(event, role)) radio.tabIndex = radio === event.target ? 0 : -1;
    },
  }),
});

/** Only one radio of a group is a stop for Tab: the chosen one, or the first. */
export const radioTabIndex = (isChosen: boolean, isFirst: boolean, hasChoice: boolean) =>
  isChosen || (isFirst && !hasChoice) ? 0 : -1;
