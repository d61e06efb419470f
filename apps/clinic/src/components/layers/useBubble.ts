import { type Ref, useCallback, useEffect, useId, useRef } from 'react';
import type { Anchor } from './popups.types';
import { type OpenState, useOpenState } from './useOpenState';

const OPENS_AFTER_MS = 400;

/** Props of the explained control: its bubble opens when the mouse rests on it, or the keyboard focuses it. */
export type BubbleTriggerProps = {
  ref: Ref<never>;
  onPointerEnter: () => void;
  onPointerLeave: () => void;
  onPointerDown: (event: { target: unknown; currentTarget: unknown }) => void;
  onFocus: (event: { target: unknown }) => void;
  onBlur: () => void;
  'aria-describedby'?: string;
  tabIndex?: 0;
};

const isFocusVisible = (target: unknown) => Boolean((target as Partial<Element> | null)?.matches?.(':focus-visible'));

/** Whether a press does something by the explained control itself, not only by what lies around it. */
const isOnButton = ({ target, currentTarget }: Record<'target' | 'currentTarget', unknown>) => {
  const button = (target as Partial<Element>).closest?.('button, a');
  return button?.ariaDisabled !== 'true' && (currentTarget as Partial<Element>).contains?.(button ?? null);
};

export const useBubble = ({ isDisabled = false, ...openState }: OpenState & { isDisabled?: boolean }) => {
  const id = useId();
  const { isOpen, open, close } = useOpenState(openState);
  const anchorRef = useRef<Anchor>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const hide = useCallback(() => {
    clearTimeout(timer.current);
    close();
  }, [close]);
  const triggerProps: BubbleTriggerProps = {
    ref: anchorRef as Ref<never>,
    onPointerEnter: () => {
      if (!isDisabled) timer.current = setTimeout(open, OPENS_AFTER_MS);
    },
    onPointerLeave: hide,
    // What a button opens would lie below the bubble. A heading or a disabled button is pressed to read it.
    onPointerDown: (event) => {
      if (isOnButton(event)) hide();
    },
    onFocus: ({ target }) => {
      if (!isDisabled && isFocusVisible(target)) open();
    },
    onBlur: hide,
    'aria-describedby': isOpen ? id : undefined,
  };
  return { id, isOpen: isOpen && !isDisabled, open, hide, anchorRef, triggerProps };
};
