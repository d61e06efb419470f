/*
 * Keeps two reasons for an open tooltip apart: `show` and `hide` control one, and a successful
 * copy holds it open by itself for a while, even though `onPress` calls `hide`.
 */
import { useCallback, useEffect, useState } from 'react';
import { copyToClipboard } from '../device/clipboard';

const DONE_SHOWN_MS = 2_000;

/** Copies a text, and says for a moment that it did. */
export const useCopyable = (text: string, { copyText = 'نسخ', copyDoneText = 'تم النسخ!' } = {}) => {
  const [isShown, setIsShown] = useState(false);
  const [hasJustBeenCopied, setHasJustBeenCopied] = useState(false);
  const show = useCallback(() => setIsShown(true), []);
  const hide = useCallback(() => setIsShown(false), []);

  useEffect(() => {
    if (!hasJustBeenCopied) return;
    // Copying again within this time leaves the state true, so the timer is not restarted.
    const timer = setTimeout(() => setHasJustBeenCopied(false), DONE_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [hasJustBeenCopied]);

  const onPress = useCallback(async () => {
    // A rejected copy counts as false, so the tooltip closes without claiming success.
    const isCopied = await copyToClipboard(text).catch(() => false);
    setHasJustBeenCopied(isCopied);
    hide();
    return isCopied;
  }, [text, hide]);

  return {
    tooltipProps: { isOpen: isShown || hasJustBeenCopied, onOpen: show, onClose: hide },
    onPress,
    show,
    hide,
    tooltipText: hasJustBeenCopied ? copyDoneText : copyText,
    hasJustBeenCopied,
  };
};
