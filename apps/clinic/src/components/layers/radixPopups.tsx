/*
 * Builds menus, panels and tooltips on Radix, placed beside an anchor from outside instead of a
 * Radix trigger. The caller owns `isOpen`: Radix only reports that a layer wants to close, which
 * ends in `onClose`, and the new value comes back as a prop. The menu and the panel also listen to
 * the browser's back button and share the focus handling of `useFocusReturn`. The tooltip is drawn
 * from the bare positioning part, so it handles Escape by itself and leaves the focus alone.
 */
import * as Menu from '@radix-ui/react-menu';
import * as Popover from '@radix-ui/react-popover';
import * as Popper from '@radix-ui/react-popper';
import { type RefObject, useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { mergeClasses } from '#/utils/mergeClasses';
import { RowNameContext } from '../rowName';
import { holdUntilFocus } from './heldKeys';
import type { Anchor, Placement, Popups } from './popups.types';
import { useAtOpening } from './useAtOpening';
import { useBrowserBack } from './useBrowserBack';
import { useFocusReturn } from './useFocusReturn';

const MARGIN = 8;
/**
 * The closing animation keeps the content mounted until it ends, so `onCloseAutoFocus` comes later
 * than `onClose`.
 */
const motion = 'outline-none data-[state=open]:animate-fade-in data-[state=closed]:animate-fade-out';
const card = 'z-50 flex flex-col rounded-lg border border-outline-100 bg-surface shadow-md';

/** Set on a menu while the mouse is used: Radix focuses the items beneath it, which then need no focus ring. */
const POINTED = 'data-pointed';
/**
 * The ring depends on the menu around the item: as soon as that carries the attribute, no item in
 * it shows one.
 */
const reached = '[[role=menu]:not([data-pointed])_&]:focus-visible:outline-2 -outline-offset-2 outline-primary-600';

/** "bottom right" opens below the trigger, aligned with its right edge, where lines begin. */
const place = (placement: Placement, offset: number) => {
  // "bottom right" gives the side "bottom" and the edge "right", so it aligns to "start", which is
  // the right edge in right-to-left content. A lone "top" has no edge and is centred.
  const [side, edge] = placement.split(' ') as [Popper.PopperContentProps['side'], string | undefined];
  const align = edge === undefined ? 'center' : edge === 'right' || edge === 'top' ? 'start' : 'end';
  return { side, align, sideOffset: offset, collisionPadding: MARGIN } as const;
};

/**
 * Changes only the type. The ref can still hold null at runtime.
 */
const pointAt = (ref: RefObject<Anchor | null>) => ref as RefObject<Anchor>;

/** A tooltip. Its listener captures Escape, so that the layer beneath stays open. */
const Bubble: Popups['Bubble'] = ({
  id,
  isOpen,
  onClose,
  anchorRef,
  placement = 'top',
  offset = 6,
  className,
  testID,
  children,
}) => {
  useEffect(() => {
    if (!isOpen) return;
    const closeOnEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      event.stopPropagation();
      onClose();
    };
    document.addEventListener('keydown', closeOnEscape, { capture: true });
    // Removal needs the same capture flag as adding, or the listener would stay on the document.
    return () => document.removeEventListener('keydown', closeOnEscape, { capture: true });
  }, [isOpen, onClose]);
  // Comes after the effect, since hooks must run in every render. The tooltip vanishes at once,
  // without a closing animation.
  if (!isOpen) return null;
  return (
    <Popper.Root>
      <Popper.Anchor virtualRef={pointAt(anchorRef)} />
      {createPortal(
        <Popper.Content
          id={id}
          role="tooltip"
          dir="rtl"
          data-testid={testID}
          className={mergeClasses(
            'pointer-events-none z-50 flex max-w-[350px] animate-fade-in flex-col rounded-md bg-background-900 px-3 py-2 shadow-md',
            className,
          )}
          {...place(placement, offset)}
        >
          {children}
        </Popper.Content>,
        document.body,
      )}
    </Popper.Root>
  );
};

export const radixPopups: Popups = {
  Menu: ({
    isOpen,
    onClose,
    anchorRef,
    placement = 'bottom',
    offset = 5,
    className,
    testID,
    finalFocusRef,
    label,
    isModal = true,
    children,
  }) => {
    useBrowserBack(isOpen, onClose);
    const { onCloseAutoFocus } = useFocusReturn({ isOpen, finalFocusRef: finalFocusRef ?? (anchorRef as never) });
    // The focus leaves with the chosen item, before it is in what that opens.
    const release = useRef(() => {});
    // Runs for closings that Radix reports. The hold has to begin before `onClose`, and its
    // release waits in the ref until the focus has been given back. The back button calls
    // `onClose` directly and starts no hold.
    const leave = () => {
      release.current = holdUntilFocus();
      onClose();
    };
    // Read in the render that opens the menu, while the focus is still on what opened it. Later
    // the focus is inside the menu and would tell nothing about the opening.
    const isOpenedByKey = useAtOpening(isOpen, () => document.activeElement?.matches(':focus-visible'));
    // For keys Radix does this by itself, but not at the first opening: it hasn't heard the key that mounted the menu.
    const focusFirstItem = (event: Event) => {
      const menu = event.currentTarget as HTMLElement;
      if (!isOpenedByKey || menu.hasAttribute(POINTED)) return;
      event.preventDefault();
      // The prefix matches plain and checkbox items alike, and disabled ones are skipped. Radix's
      // own choice was prevented just before, so without this call no item would get the focus.
      menu.querySelector<HTMLElement>('[role^=menuitem]:not([data-disabled])')?.focus({ preventScroll: true });
    };
    return (
      <Menu.Root open={isOpen} onOpenChange={(open) => !open && leave()} dir="rtl" modal={isModal}>
        <Menu.Anchor virtualRef={pointAt(anchorRef)} />
        <Menu.Portal>
          <Menu.Content
            aria-label={label}
            data-testid={testID}
            loop
            className={mergeClasses(
              card,
              motion,
              'max-h-[var(--radix-popper-available-height)] min-w-48 overflow-y-auto py-1.5',
              className,
            )}
            onEntryFocus={focusFirstItem}
            onCloseAutoFocus={(event) => {
              // The order matters: the focus is back in its place before the held keys are let go.
              onCloseAutoFocus(event);
              release.current();
            }}
            onKeyDownCapture={(event) => event.currentTarget.removeAttribute(POINTED)}
            onPointerMoveCapture={(event) => event.currentTarget.setAttribute(POINTED, '')}
            {...place(placement, offset)}
          >
            {children}
          </Menu.Content>
        </Menu.Portal>
      </Menu.Root>
    );
  },
  MenuItem: ({ onSelect, textValue, isDisabled, isChecked, className, testID, children }) => {
    const props = {
      textValue,
      disabled: isDisabled,
      className: mergeClasses(
        className,
        'cursor-pointer shadow-none outline-0 data-[highlighted]:bg-background-100 data-[disabled]:pointer-events-none data-[disabled]:opacity-40',
        reached,
      ),
      'data-testid': testID,
      // Radix closes the menu after a choice unless the event is prevented. The handler gets a
      // function for that, so an item can keep its menu open.
      onSelect: (event: Event) => onSelect(() => event.preventDefault()),
    };
    // Only undefined means a plain item. With false it is a checkbox item that isn't ticked.
    return isChecked === undefined ? (
      <Menu.Item {...props}>{children}</Menu.Item>
    ) : (
      <Menu.CheckboxItem {...props} checked={isChecked}>
        {children}
      </Menu.CheckboxItem>
    );
  },
  MenuSeparator: () => <Menu.Separator className="my-1.5 h-px shrink-0 bg-outline-100" />,
  Panel: ({
    isOpen,
    onClose,
    anchorRef,
    placement = 'bottom',
    offset = 5,
    className,
    testID,
    initialFocusRef,
    finalFocusRef,
    title,
    isModal = true,
    children,
  }) => {
    useBrowserBack(isOpen, onClose);
    // A modal panel without `finalFocusRef` gives the focus back to whatever had it before the
    // opening. One that isn't modal names its anchor, since it may open without ever taking the
    // focus.
    const focus = useFocusReturn({
      isOpen,
      initialFocusRef,
      finalFocusRef: finalFocusRef ?? (isModal ? undefined : (anchorRef as never)),
    });
    const panel = useRef<HTMLDivElement>(null);
    // An anchor that is null or has no `contains` counts as not touched, so the handlers below
    // then treat every target as lying outside the trigger.
    const isOfTrigger = (target: EventTarget | null) =>
      target instanceof Node && (anchorRef.current as unknown as Node | null)?.contains?.(target);
    // Opened by hovering: it takes no focus from elsewhere, and a press on the trigger doesn't close it.
    const besidePointer = isModal
      ? {}
      : {
          // These handlers are spread after those of `focus` and replace the ones of the same
          // name, so they must call them where the usual moves are wanted. Here that is when the
          // trigger itself has the focus, as after a key press.
          onOpenAutoFocus: (event: Event) =>
            isOfTrigger(document.activeElement) ? focus.onOpenAutoFocus(event) : event.preventDefault(),
          // The focus is given back only if it was lost to the body. An element that has it by now
          // keeps it.
          onCloseAutoFocus: (event: Event) =>
            document.activeElement === document.body ? focus.onCloseAutoFocus(event) : event.preventDefault(),
          onInteractOutside: (event: Event) => {
            if (isOfTrigger(event.target)) event.preventDefault();
          },
          // The menu that the mouse was over before gives the focus back while it closes: that leaves no other panel.
          onFocusOutside: (event: CustomEvent<{ originalEvent: FocusEvent }>) => {
            // For a focus event that arrives somewhere, `relatedTarget` is the element that lost
            // the focus. If that was inside this panel, the user has moved on and it closes. If it
            // was elsewhere or null, the panel stays open.
            const left = event.detail.originalEvent.relatedTarget as Node | null;
            if (!panel.current?.contains(left)) event.preventDefault();
          },
        };
    return (
      <Popover.Root open={isOpen} onOpenChange={(open) => !open && onClose()} modal={isModal}>
        <Popover.Anchor virtualRef={pointAt(anchorRef)} />
        <Popover.Portal>
          <Popover.Content
            ref={panel}
            dir="rtl"
            aria-label={title}
            data-testid={testID}
            className={mergeClasses(
              card,
              motion,
              'max-h-[var(--radix-popover-content-available-height)] overflow-hidden',
              className,
            )}
            {...focus}
            {...besidePointer}
            {...place(placement, offset)}
          >
            <RowNameContext value={undefined}>{children}</RowNameContext>
          </Popover.Content>
        </Popover.Portal>
      </Popover.Root>
    );
  },
  Bubble,
};
