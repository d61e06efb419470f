import type { ReactNode, RefObject } from 'react';
import type { KeyPress } from '#/device/keyboard';

/** Whatever can take the focus: a field, a button. */
export type FocusRef = RefObject<{ focus: () => void } | null>;

export type ModalProps = {
  isOpen: boolean;
  /** Called for Escape, the device's back button and a press beside the panel. */
  onClose: () => void;
  /** What screen readers announce when the panel opens. */
  title: string;
  /** The `nativeID` of a text that they read after the title. */
  messageId?: string;
  /** `full` covers the whole window. */
  placement: 'bottom' | 'center' | 'full';
  className?: string;
  testID?: string;
  initialFocusRef?: FocusRef;
  finalFocusRef?: FocusRef;
  /** Called for all keys that are pressed within the panel. */
  onKeyDown?: (press: KeyPress) => void;
  children: ReactNode;
};

/** The native window that holds a panel on phones. */
export type ModalWindowProps = {
  isShown: boolean;
  onShow: () => void;
  /** Android's back button. */
  onBack: () => void;
  children: ReactNode;
};

export const panelLooks = {
  bottom: 'mx-auto max-h-[92%] w-full max-w-[640px] rounded-t-xl bg-surface shadow-lg',
  center: 'w-[92%] max-h-[92%] rounded-lg bg-surface shadow-lg',
  full: 'h-full w-full',
} as const;
