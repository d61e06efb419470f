import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, useWindowDimensions } from 'react-native';
import { Easing, useAnimatedStyle, useReducedMotion, useSharedValue, withTiming } from 'react-native-reanimated';
import { GestureRoot } from '#/device/gestures/GestureRoot';
import { mergeClasses } from '#/utils/mergeClasses';
import { AnimatedPressable, AnimatedView } from '../animated';
import { RowNameContext } from '../rowName';
import { ToastHost } from '../ToastHost';
import { BackHandlerContext, createBackHandlers } from './backHandlers';
import { type ModalProps, panelLooks } from './Modal.types';
import { ModalWindow } from './ModalWindow';
import { SheetPullContext } from './SheetHandle';
import { useBrowserBack } from './useBrowserBack';

const OPENING = { duration: 280, easing: Easing.bezier(0.2, 0, 0, 1) };
const CLOSING = { duration: 200, easing: Easing.bezier(0.4, 0, 1, 1) };

/**
 * A panel above everything else. It stays a part of the screen that opened it, so that it sees the same clinic, the
 * same rights and the same language.
 */
export function Modal({
  isOpen,
  onClose,
  title,
  placement,
  className,
  testID,
  initialFocusRef,
  finalFocusRef,
  children,
}: ModalProps) {
  const { height } = useWindowDimensions();
  const isSliding = !useReducedMotion() && placement === 'bottom';
  const [isMounted, setIsMounted] = useState(isOpen);
  if (isOpen && !isMounted) setIsMounted(true);
  // A field beneath would otherwise keep the keyboard on iPhones, and on Android the focus: a price that is filled in
  // meanwhile would not be selected when the field is touched again, and stand before what is typed then.
  useLayoutEffect(() => {
    if (isMounted) Keyboard.dismiss();
  }, [isMounted]);
  const [backHandlers] = useState(createBackHandlers);
  // There is no browser here, but this also registers the layer as open.
  useBrowserBack(isOpen, onClose);
  const latest = useRef({ isOpen, onClose });
  latest.current = { isOpen, onClose };

  const shown = useSharedValue(0);
  const pulled = useSharedValue(0);
  useEffect(() => {
    shown.set(withTiming(isOpen ? 1 : 0, isOpen ? OPENING : CLOSING));
    if (isOpen) {
      pulled.set(0);
      return;
    }
    const timer = setTimeout(() => setIsMounted(false), CLOSING.duration);
    return () => clearTimeout(timer);
  }, [isOpen, shown, pulled]);
  const scrimStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  const panelStyle = useAnimatedStyle(() =>
    isSliding
      ? { transform: [{ translateY: pulled.get() + (1 - shown.get()) * height }] }
      : { opacity: shown.get(), transform: [{ translateY: pulled.get() }] },
  );

  const sheet = useMemo(
    () => ({
      pull: (distance: number) => pulled.set(distance),
      release: (isClosing: boolean) => {
        if (isClosing) latest.current.onClose();
        // The sheet may stay open, as for unsaved changes: then it moves back up.
        setTimeout(() => latest.current.isOpen && pulled.set(withTiming(0, CLOSING)));
      },
    }),
    [pulled],
  );

  useEffect(() => {
    if (!isOpen) return;
    return () => finalFocusRef?.current?.focus();
  }, [isOpen, finalFocusRef]);

  return (
    <ModalWindow
      isShown={isMounted}
      onBack={() => backHandlers.handle() || onClose()}
      onShow={() => initialFocusRef?.current?.focus()}
    >
      <GestureRoot>
        <KeyboardAvoidingView
          behavior="padding"
          // A second tap on a save button must not save again during the closing animation.
          pointerEvents={isOpen ? 'auto' : 'none'}
          className={mergeClasses('flex-1 items-center', placement === 'bottom' ? 'justify-end' : 'justify-center')}
        >
          <AnimatedPressable
            aria-label="إغلاق"
            className="absolute inset-0 bg-scrim"
            style={scrimStyle}
            onPress={onClose}
          />
          <AnimatedView
            testID={testID}
            aria-label={title}
            accessibilityViewIsModal
            className={mergeClasses(panelLooks[placement], className)}
            style={panelStyle}
          >
            <BackHandlerContext.Provider value={backHandlers}>
              <SheetPullContext.Provider value={sheet}>
                <RowNameContext value={undefined}>{children}</RowNameContext>
              </SheetPullContext.Provider>
            </BackHandlerContext.Provider>
          </AnimatedView>
        </KeyboardAvoidingView>
        <ToastHost />
      </GestureRoot>
    </ModalWindow>
  );
}
