import type { ReactNode, RefObject } from 'react';
import type { KeyPress } from '#/device/keyboard';

/** Whatever can take the focus: a field, a button. */
export type FocusRef = RefObject<{ focus: () => void } | null>;

export type ModalProps = {
  isOpen: boolean;
  /** Asked for by Escape, by the device's back button and by a press beside the panel. */
  onClose: () => void;
  /** Spoken when the panel opens. */
  title: string;
  /** The `nativeID` of the text that is spoken after it. */
  messageId?: string;
  /** `full` covers the whole window. */
  placement: 'bottom' | 'center' | 'full';
  className?: string;
  testID?: string;
  initialFocusRef?: FocusRef;
  finalFocusRef?: FocusRef;
  /** Hears the keys that are pressed in the panel, whatever in it has the focus. */
  onKeyDown?: (press: KeyPress) => void;
  children: ReactNode;
};

/** The window of the phone in which a panel stands. */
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
