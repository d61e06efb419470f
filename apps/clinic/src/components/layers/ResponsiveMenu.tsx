import { type ReactNode, type Ref, useMemo, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { mergeClasses } from '#/utils/mergeClasses';
import { sayInRow, useRowName } from '../rowName';
import { SensitiveText } from '../sensitive/SensitiveText';
import { useIsTouch } from '../viewport';
import { type MenuChildren, MenuContext, renderMenuItems } from './MenuParts';
import { Modal } from './Modal';
import type { FocusRef } from './Modal.types';
import { popups } from './popups';
import type { Anchor, AnchorRef, Placement } from './popups.types';
import type { TriggerProps } from './ResponsiveLayer';
import { SheetHandle } from './SheetHandle';
import { type OpenState, useOpenState } from './useOpenState';

type MenuProps = {
  /** What screen readers announce when the menu opens. */
  label?: string;
  /** The record that the menu is about; by default, the row around it. */
  about?: string;
  /** False: opens in the middle of the window, as where its trigger has no place of its own. */
  isAnchored?: boolean;
  placement?: Placement;
  offset?: number;
  closeOnSelect?: boolean;
  /** Called with the key of the chosen item. */
  onAction?: (key: string) => void;
  testID?: string;
  className?: string;
  children: MenuChildren;
};

type SurfaceProps = MenuProps & {
  isOpen: boolean;
  close: () => void;
  anchorRef: AnchorRef;
  finalFocusRef?: FocusRef;
  isModal?: boolean;
};

/** The opened menu: beside its trigger with a mouse, a sheet on touch screens. */
export function MenuSurface({
  label: action = 'خيارات',
  about: given,
  isAnchored = true,
  placement,
  offset,
  closeOnSelect = true,
  onAction,
  testID,
  className,
  children,
  isOpen,
  close,
  anchorRef,
  finalFocusRef,
  isModal,
}: SurfaceProps) {
  const isTouch = useIsTouch();
  const isPopup = isAnchored && !isTouch && popups !== undefined;
  const { bottom } = useSafeAreaInsets();
  const rowName = useRowName();
  const about = given ?? rowName;
  const label = sayInRow(action, about);
  const state = useMemo(() => ({ isPopup, closeOnSelect, onAction, close }), [isPopup, closeOnSelect, onAction, close]);
  // The last items stay drawn during the closing animation.
  const shown = useRef<ReactNode>(null);
  if (isOpen) shown.current = renderMenuItems(children);
  const items = <MenuContext.Provider value={state}>{shown.current}</MenuContext.Provider>;
  if (isPopup && popups) {
    return (
      <popups.Menu
        isOpen={isOpen}
        onClose={close}
        label={label}
        anchorRef={anchorRef}
        finalFocusRef={finalFocusRef}
        placement={placement}
        offset={offset}
        testID={testID}
        className={className}
        isModal={isModal}
      >
        {items}
      </popups.Menu>
    );
  }
  const isCentred = !isAnchored && !isTouch;
  const Top = isCentred ? View : SheetHandle;
  return (
    <Modal
      isOpen={isOpen}
      onClose={close}
      title={label}
      placement={isCentred ? 'center' : 'bottom'}
      testID={testID}
      className={mergeClasses(isCentred && 'max-w-[360px] pt-2', className)}
    >
      <Top>
        {about ? (
          // Hidden from screen readers: the sheet's title includes it.
          <SensitiveText aria-hidden numberOfLines={2} className="px-4 pb-2 font-semibold">
            {about}
          </SensitiveText>
        ) : null}
      </Top>
      <ScrollView role="menu" className="shrink grow-0" contentContainerStyle={{ paddingBottom: bottom + 8 }}>
        {items}
      </ScrollView>
    </Modal>
  );
}

type Props = MenuProps &
  OpenState & {
    trigger: (props: TriggerProps, state: { isOpen: boolean }) => ReactNode;
    /** False while a pointer that leaves the menu must be able to close it. */
    isModal?: boolean;
  };

/**
 * A menu that opens from its trigger.
 *
 *     <ResponsiveMenu trigger={(props) => <IconButton icon={Ellipsis} label="خيارات" {...props} />} onAction={run}>
 *       {({ Item, Label }) => <Item key="edit"><Label>تعديل</Label></Item>}
 *     </ResponsiveMenu>
 */
export function ResponsiveMenu({ trigger, isOpen: given, onOpen, onClose, ...menu }: Props) {
  const { isOpen, open, close } = useOpenState({ isOpen: given, onOpen, onClose });
  const triggerRef = useRef<Anchor & { focus: () => void }>(null);
  // Mounted only when it is first opened: every row of a list has a menu, and few are used.
  const isWanted = useRef(false);
  isWanted.current ||= isOpen;
  return (
    <>
      {trigger(
        { ref: triggerRef as Ref<never>, onPress: open, 'aria-haspopup': 'menu', 'aria-expanded': isOpen },
        { isOpen },
      )}
      {isWanted.current && (
        <MenuSurface {...menu} isOpen={isOpen} close={close} anchorRef={triggerRef} finalFocusRef={triggerRef} />
      )}
    </>
  );
}

export type ContextTriggerProps = {
  ref: Ref<never>;
  onLongPress: () => void;
  /** A right click, or the menu key of a keyboard. */
  onContextMenu: (event: { preventDefault: () => void; clientX: number; clientY: number }) => void;
};

type ContextProps = Omit<MenuProps, 'placement' | 'offset'> & { trigger: (props: ContextTriggerProps) => ReactNode };

/** A menu that opens by a long press on its trigger, or at the place of a right click. */
export function ResponsiveContextMenu({ trigger, ...menu }: ContextProps) {
  const { isOpen, open, close } = useOpenState({});
  const triggerRef = useRef<Anchor & { focus: () => void }>(null);
  const pressedAt = useRef<Anchor>(null);
  const isTouch = useIsTouch();
  return (
    <>
      {trigger({
        ref: triggerRef as Ref<never>,
        onLongPress: () => isTouch && open(),
        onContextMenu: (event) => {
          event.preventDefault();
          const { clientX, clientY } = event;
          pressedAt.current = { getBoundingClientRect: () => new DOMRect(clientX, clientY, 0, 0) };
          open();
        },
      })}
      <MenuSurface
        {...menu}
        placement="bottom right"
        offset={2}
        isOpen={isOpen}
        close={close}
        anchorRef={pressedAt}
        finalFocusRef={triggerRef}
      />
    </>
  );
}
