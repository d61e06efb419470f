/*
 * Copies a text to the clipboard from an icon button and confirms it with a check mark for two
 * seconds. One component fetches the text on demand and holds the busy and copied states; the
 * other wraps a known value in a promise and hands it on, so both give the same feedback.
 */
import Check from 'lucide-react-native/icons/check';
import Copy from 'lucide-react-native/icons/copy';
import { useEffect, useState } from 'react';
import { copyToClipboard } from '../device/clipboard';
import { createLogger } from '../library/logging/createLogger';
import { mergeClasses } from '../utils/mergeClasses';
import { IconButton } from './IconButton';

const logger = createLogger('CopyResolvedValueButton');
const COPIED_SHOWN_MS = 2000;
const COPIED = 'تم النسخ';

type ResolvedProps = {
  /** Fetches the text; there may be none. */
  resolve: () => Promise<string | null | undefined>;
  label: string;
  disabled?: boolean;
  testID?: string;
};

/** Copies a value that is fetched only when the button is pressed. */
export function CopyResolvedValueButton({ resolve, label, disabled, testID }: ResolvedProps) {
  // While busy, the button loses its `onPress` and is not disabled: a second press can't start
  // another fetch, and a browser has no reason to take the focus away.
  const [isBusy, setIsBusy] = useState(false);
  const [isCopied, setIsCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), COPIED_SHOWN_MS);
    // Stops the timer when the button is unmounted before the two seconds are over.
    return () => clearTimeout(timer);
  }, [isCopied]);
  const copy = async () => {
    setIsBusy(true);
    try {
      const text = await resolve();
      // Nothing is written for null or an empty text, and the icon stays as it was. Otherwise the
      // check mark depends on what `copyToClipboard` reports, not on the fetch alone.
      if (text) setIsCopied(await copyToClipboard(text));
    } catch (error) {
      // A failed fetch or copy is caught here, so the press never leaves a rejected promise; the
      // user sees no check mark.
      logger.error('Failed to copy the resolved value', error);
    } finally {
      // Runs after failures too, or the button would ignore presses from then on.
      setIsBusy(false);
    }
  };
  return (
    <IconButton
      icon={isCopied ? Check : Copy}
      label={isCopied ? COPIED : label}
      aria-busy={isBusy}
      disabled={disabled}
      onPress={isBusy ? undefined : copy}
      testID={testID}
      className="size-8"
      iconClassName={mergeClasses('size-4', isCopied ? 'text-success-600' : 'text-typography-500')}
    />
  );
}

type Props = { value: string; label: string; testID?: string };

/** Copies a value that is known already; renders nothing for an empty one. */
export const CopyValueButton = ({ value, ...button }: Props) =>
  value ? <CopyResolvedValueButton {...button} resolve={async () => value} /> : null;
