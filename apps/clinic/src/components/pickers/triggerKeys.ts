import type { KeyPress } from '#/device/keyboard';
import { isCharacter } from '../layers/heldKeys';

type Reactions = Partial<Record<'onClear' | 'onBack', () => void>> & {
  /** `letter` is undefined for what is pasted. */
  onType?: (letter?: string) => void;
};

/**
 * Keys for a closed picker, into which people type as into any field: `onType` must open the list at once, whose search
 * then has the focus when the browser writes the letter, or what is pasted.
 */
export const triggerKeys = ({ onType, onClear, onBack }: Reactions) => ({
  onKeyDown: (press: KeyPress) => {
    const { key, code, ctrlKey, altKey, metaKey, repeat } = press;
    const isShortcut = ctrlKey || altKey || metaKey;
    if (isShortcut) return code === 'KeyV' && !altKey ? onType?.() : undefined;
    if (key !== ' ' && isCharacter(key)) onType?.(key);
    else if (key === 'Delete' && !repeat) onClear?.();
    else if (key === 'ArrowRight') onBack?.();
  },
});
