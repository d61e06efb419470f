import type { ComponentType, ReactNode, RefObject } from 'react';
import type { FocusRef } from './Modal.types';

/** The side of the trigger on which a popup opens, and the edge of the trigger with which it is aligned. */
export type Placement =
  | 'top'
  | 'bottom'
  | 'left'
  | 'right'
  | `${'top' | 'bottom'} ${'left' | 'right'}`
  | `${'left' | 'right'} ${'top' | 'bottom'}`;

/** What a popup is positioned at: a control, or the place of a press. */
export type Anchor = { getBoundingClientRect: () => DOMRect };
export type AnchorRef = RefObject<Anchor | null>;

type PopupProps = {
  isOpen: boolean;
  onClose: () => void;
  anchorRef: AnchorRef;
  placement?: Placement;
  /** The distance from the trigger, in pixels. */
  offset?: number;
  className?: string;
  testID?: string;
  finalFocusRef?: FocusRef;
  children: ReactNode;
};

type MenuItemBoxProps = {
  onSelect: (keepOpen: () => void) => void;
  textValue?: string;
  isDisabled?: boolean;
  isChecked?: boolean;
  className?: string;
  testID?: string;
  children: ReactNode;
};

/** The popups beside a trigger, for people with a mouse. */
export type Popups = {
  Menu: ComponentType<PopupProps & { label: string; isModal?: boolean }>;
  MenuItem: ComponentType<MenuItemBoxProps>;
  MenuSeparator: ComponentType;
  Panel: ComponentType<PopupProps & { title: string; initialFocusRef?: FocusRef; isModal?: boolean }>;
  Bubble: ComponentType<Omit<PopupProps, 'finalFocusRef'> & { id: string }>;
};
