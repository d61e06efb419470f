import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';
import type { ToothId } from '../toothIds';

/** What a tooth that can be chosen tells a screen reader and the keyboard. */
export type ToothControl = Pick<ViewProps, 'role' | 'aria-checked' | 'aria-label' | 'tabIndex' | 'testID'>;

export type ToothLook = { className?: string; strokeWidth?: number };

export type DrawingProps = {
  viewBox: string;
  className?: string;
  toothIds: readonly ToothId[];
  getControl?: (toothId: ToothId) => ToothControl;
  onPress?: (toothId: ToothId) => void;
  children: ReactNode;
};

export type ToothGroupProps = ToothLook & { toothId: ToothId; control?: ToothControl; children: ReactNode };
