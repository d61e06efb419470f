import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';
import type { ToothId } from '../toothIds';

/** What a tooth that can be chosen tells a screen reader. */
export type ToothControl = Pick<ViewProps, 'role' | 'aria-checked' | 'aria-label' | 'testID'>;

/** How much of the height each edge takes to vanish. */
export const FADED_SHARE = 0.08;

export type ToothLook = { className?: string; strokeWidth?: number };

export type DrawingProps = {
  viewBox: string;
  className?: string;
  /** Vanishes towards its upper and lower edge, as a part of something larger. */
  fadesOut?: boolean;
  toothIds: readonly ToothId[];
  getControl?: (toothId: ToothId) => ToothControl;
  onPress?: (toothId: ToothId) => void;
  children: ReactNode;
};

export type ToothGroupProps = ToothLook & { toothId: ToothId; control?: ToothControl; children: ReactNode };
