type KeyPress = { key: string; repeat: boolean; preventDefault: () => void; stopPropagation: () => void } & Record<
  'target' | 'currentTarget',
  unknown
>;

const REMOVING = ['Delete', 'Backspace', 'Enter', ' '];
const steps: Record<string, number> = { ArrowLeft: 1, ArrowRight: -1 };

const buttonsIn = (row: unknown) => [
  ...(row as HTMLElement).querySelectorAll<HTMLElement>(':scope > * [role="button"]:last-child'),
];

/** The chips are no stops for Tab, which leads from field to field: an arrow leads to them from the picker. */
export const focusLastChip = (row: unknown) => buttonsIn(row).at(-1)?.focus();

/**
 * Keys for a picker's chosen items, each of which ends in a button that removes it: arrows move between the buttons.
 * After a removal the neighbour gets the focus, so that several can be removed one after the other.
 */
export const chipKeys = (onRemove: (place: number) => void, focusTrigger: () => void) => ({
  // In the capture phase, since buttons stop Enter.
  onKeyDownCapture: (press: KeyPress) => {
    const buttons = buttonsIn(press.currentTarget);
    const place = buttons.indexOf(press.target as HTMLElement);
    const isRemoving = REMOVING.includes(press.key);
    const step = steps[press.key];
    if (place < 0 || !(isRemoving || step)) return;
    press.preventDefault();
    press.stopPropagation();
    if (isRemoving && press.repeat) return;
    const next = isRemoving ? (buttons[place + 1] ?? buttons[place - 1]) : buttons[place + (step ?? 0)];
    if (next) next.focus();
    else if (isRemoving || step === steps.ArrowLeft) focusTrigger();
    if (isRemoving) onRemove(place);
  },
});
