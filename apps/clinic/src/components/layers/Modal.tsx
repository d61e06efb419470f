import { useEffect } from 'react';
import { KeyboardAvoidingView, Modal as NativeModal, Pressable, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { mergeClasses } from '../../utils/mergeClasses';
import { type ModalProps, panelLooks } from './Modal.types';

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
  useEffect(() => {
    if (!isOpen) return;
    return () => finalFocusRef?.current?.focus();
  }, [isOpen, finalFocusRef]);
  return (
    <NativeModal
      visible={isOpen}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType={placement === 'bottom' ? 'slide' : 'fade'}
      onRequestClose={onClose}
      onShow={() => initialFocusRef?.current?.focus()}
    >
      <GestureHandlerRootView style={{ flex: 1 }}>
        <KeyboardAvoidingView
          behavior="padding"
          className={mergeClasses('flex-1 items-center', placement === 'bottom' ? 'justify-end' : 'justify-center')}
        >
          <Pressable aria-label="إغلاق" className="absolute inset-0 bg-scrim" onPress={onClose} />
          <View
            testID={testID}
            aria-label={title}
            accessibilityViewIsModal
            className={mergeClasses(panelLooks[placement], className)}
          >
            {children}
          </View>
        </KeyboardAvoidingView>
      </GestureHandlerRootView>
    </NativeModal>
  );
}
