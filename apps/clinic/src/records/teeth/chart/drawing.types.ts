import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';
import type { ToothId } from '../toothIds';

/** The accessibility props of a tooth that can be selected. */
export type ToothControl = Pick<ViewProps, 'role' | 'aria-checked' | 'aria-label' | 'testID'>;

/** The part of the height over which each edge fades out. */
export const FADED_SHARE = 0.08;

export type ToothLook = { className?: string; strokeWidth?: number };

export type DrawingProps = {
  viewBox: string;
  className?: string;
  /** Fades out at the upper and lower edge, to show that it is only a part of the chart. */
  fadesOut?: boolean;
  toothIds: readonly ToothId[];
  getControl?: (toothId: ToothId) => ToothControl;
  onPress?: (toothId: ToothId) => void;
  children: ReactNode;
};

export type ToothGroupProps = ToothLook & { toothId: ToothId; control?: ToothControl; children: ReactNode };
