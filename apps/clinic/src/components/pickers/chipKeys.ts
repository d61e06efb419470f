type KeyPress = { key: string; preventDefault: () => void; stopPropagation: () => void } & Record<
  'target' | 'currentTarget',
  unknown
>;

const REMOVING = ['Delete', 'Backspace', 'Enter', ' '];
const steps: Record<string, number> = { ArrowLeft: 1, ArrowRight: -1 };

/**
 * Keys for a picker's chosen items, each of which ends in a button that removes it: arrows move between the buttons.
 * After a removal the neighbour gets the focus, so that several can be removed one after the other.
 */
export const chipKeys = (onRemove: (place: number) => void, focusTrigger: () => void) => ({
  // In the capture phase, since buttons stop Enter.
  onKeyDownCapture: (press: KeyPress) => {
    const row = press.currentTarget as HTMLElement;
    const buttons = [...row.querySelectorAll<HTMLElement>(':scope > * [role="button"]:last-child')];
    const place = buttons.indexOf(press.target as HTMLElement);
    const isRemoving = REMOVING.includes(press.key);
    const step = steps[press.key];
    if (place < 0 || !(isRemoving || step)) return;
    press.preventDefault();
    press.stopPropagation();
    const next = isRemoving ? (buttons[place + 1] ?? buttons[place - 1]) : buttons[place + (step ?? 0)];
    if (next) next.focus();
    else if (isRemoving) focusTrigger();
    if (isRemoving) onRemove(place);
  },
});
