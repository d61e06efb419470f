import { nextInColumn } from './nextInColumn';

type Places = { target: unknown; currentTarget: unknown };
type KeyPress = Places & { key: string; preventDefault: () => void };

/** None on phones, where a keyboard moves as the system has it. */
const radiosIn = ({ currentTarget }: Places, role: string) => [
  ...((currentTarget as Partial<HTMLElement>).querySelectorAll?.<HTMLElement>(
    `[role="${role}"]:not([aria-disabled="true"])`,
  ) ?? []),
];

const steps: Record<string, number> = { ArrowDown: 1, ArrowLeft: 1, ArrowUp: -1, ArrowRight: -1 };

/**
 * For the group around radio buttons or tabs: Tab reaches it once, and the arrows move within it. By default the
 * reached one is chosen at once, as readers of a screen expect.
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
  // One that is reached without being chosen is the stop instead: from there, Tab leads out.
  ...(!isChosenAtOnce && {
    onFocus: (event: Places) => {
      for (const radio of radiosIn(event, role)) radio.tabIndex = radio === event.target ? 0 : -1;
    },
  }),
});

/** Only one radio of a group is a stop for Tab: the chosen one, or the first. */
export const radioTabIndex = (isChosen: boolean, isFirst: boolean, hasChoice: boolean) =>
  isChosen || (isFirst && !hasChoice) ? 0 : -1;
