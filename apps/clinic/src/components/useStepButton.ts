import { useCallback, useEffect, useRef } from 'react';

const REPEATS_AFTER_MS = 400;
const REPEATS_EVERY_MS = 80;

type Options = { onPress: () => void; onLongPressRepeat?: () => void; disabled?: boolean };

/** A button that steps once when pressed, and on and on while it is held. */
export const useStepButton = ({ onPress, onLongPressRepeat, disabled = false }: Options) => {
  const latest = useRef({ onPress, onLongPressRepeat });
  latest.current = { onPress, onLongPressRepeat };
  const timers = useRef<{ delay?: ReturnType<typeof setTimeout>; repeat?: ReturnType<typeof setInterval> }>({});
  const hasRepeated = useRef(false);

  const handlePressOut = useCallback(() => {
    clearTimeout(timers.current.delay);
    clearInterval(timers.current.repeat);
    timers.current = {};
  }, []);
  useEffect(() => handlePressOut, [handlePressOut]);

  const handlePressIn = useCallback(() => {
    if (disabled) return;
    handlePressOut();
    hasRepeated.current = false;
    if (!latest.current.onLongPressRepeat) return;
    timers.current.delay = setTimeout(() => {
      hasRepeated.current = true;
      timers.current.repeat = setInterval(() => latest.current.onLongPressRepeat?.(), REPEATS_EVERY_MS);
    }, REPEATS_AFTER_MS);
  }, [disabled, handlePressOut]);

  const handlePress = useCallback(() => {
    if (disabled) return;
    // Releasing a button that has repeated its step while held adds no further one.
    if (!hasRepeated.current) latest.current.onPress();
    hasRepeated.current = false;
  }, [disabled]);

  return { handlePressIn, handlePressOut, handlePress };
};
