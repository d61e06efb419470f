/*
 * Draws the modal in a browser with Radix's dialog, which is controlled by `isOpen`. Radix's own
 * requests to close go straight to `onClose`, whereas the browser's back button first asks the
 * handlers that the content has registered. Dragging a sheet bypasses React and writes to the
 * panel's inline style through a ref. The content reaches the back handlers and the dragging
 * functions through contexts.
 */
import * as Dialog from '@radix-ui/react-dialog';
import { useEffect, useMemo, useRef, useState } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import { RowNameContext } from '../rowName';
import { BackHandlerContext, createBackHandlers } from './backHandlers';
import { holdUntilGone } from './holdUntilGone';
import { type ModalProps, panelLooks } from './Modal.types';
import { SheetPullContext } from './SheetHandle';
import { useBrowserBack } from './useBrowserBack';
import { useFocusReturn } from './useFocusReturn';
import { useKeyboardRoom } from './useKeyboardRoom';
import { useSecondPress } from './useSecondPress';

/**
 * Offsets start from `--keyboard`, which counts as 0px while unset. In a window 800px high with a
 * 300px keyboard, a centred panel is at most (800 - 300) * 0.92 = 460px high, and its auto margins
 * leave 20px above and below.
 */
const places = {
  bottom: 'inset-x-0 bottom-[var(--keyboard,0px)] data-[state=open]:animate-rise data-[state=closed]:animate-sink',
  center:
    'inset-x-0 top-0 bottom-[var(--keyboard,0px)] m-auto h-fit data-[state=open]:animate-fade-in data-[state=closed]:animate-fade-out',
  full: 'inset-0 max-h-none data-[state=open]:animate-fade-in data-[state=closed]:animate-fade-out',
} as const;

export function RadixModal({
  isOpen,
  onClose,
  title,
  messageId,
  placement,
  className,
  testID,
  initialFocusRef,
  finalFocusRef,
  onKeyDown,
  children,
}: ModalProps) {
  const focus = useFocusReturn({ isOpen, initialFocusRef, finalFocusRef });
  const panel = useRef<HTMLDivElement>(null);
  useKeyboardRoom(isOpen);
  const secondPress = useSecondPress(isOpen);
  const [backHandlers] = useState(createBackHandlers);
  useBrowserBack(isOpen, () => backHandlers.handle() || onClose());
  // `sheet` is created once, so it reads the current `onClose` from this ref instead of keeping
  // that of the first render.
  const close = useRef(onClose);
  close.current = onClose;
  // Radix keeps the content mounted while its closing animation runs, so the ref still has the
  // panel here. A modal that mounts closed has none.
  useEffect(() => {
    if (!isOpen && panel.current) holdUntilGone(panel.current);
  }, [isOpen]);

  // `pull(120)` sets `0 120px` without a transition, so the panel stays under the finger. A
  // distance of 0 clears the property. Without a panel, the styles land in a throwaway object.
  const sheet = useMemo(() => {
    const move = (distance: number, transition: string) =>
      Object.assign(panel.current?.style ?? {}, { transition, translate: distance ? `0 ${distance}px` : '' });
    return {
      pull: (distance: number) => move(distance, 'none'),
      release: (isClosing: boolean) => {
        // Must come before the frame is requested: the callback then reads from `data-state`
        // whether the panel is still open.
        if (isClosing) close.current();
        // The sheet may stay open, as for unsaved changes: then it moves back up. Otherwise it sinks from where it is.
        requestAnimationFrame(() => panel.current?.dataset.state === 'open' && move(0, 'translate 200ms'));
      },
    };
  }, []);

  // Radix only asks to close here. The panel stays open until the parent changes `isOpen`, so a
  // refusal needs no extra handling.
  return (
    <Dialog.Root open={isOpen} onOpenChange={(open) => !open && onClose()}>
      <Dialog.Portal>
        <Dialog.Overlay className="fixed inset-0 z-50 bg-scrim data-[state=closed]:animate-fade-out data-[state=open]:animate-fade-in" />
        <Dialog.Content
          ref={panel}
          data-testid={testID}
          aria-describedby={messageId}
          className={mergeClasses(
            'fixed z-50 flex flex-col overflow-hidden outline-none motion-reduce:animate-fade-in',
            panelLooks[placement],
            'max-h-[calc((100dvh-var(--keyboard,0px))*0.92)]',
            places[placement],
            className,
          )}
          // React also bubbles keys here from layers above, which the DOM has elsewhere.
          onKeyDown={(event) => event.currentTarget.contains(event.target as Node) && onKeyDown?.(event)}
          {...focus}
          {...secondPress}
        >
          {/* Only names the panel for screen readers: the visible title is drawn by the panel's content. */}
          <Dialog.Title hidden>{title}</Dialog.Title>
          <BackHandlerContext.Provider value={backHandlers}>
            <SheetPullContext.Provider value={sheet}>
              <RowNameContext value={undefined}>{children}</RowNameContext>
            </SheetPullContext.Provider>
          </BackHandlerContext.Provider>
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
