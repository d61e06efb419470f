import type { ComponentProps, ReactNode } from 'react';
import { RESET_VALUE } from '#/library/lists/selections';
import { useIsPainted } from '../useIsPainted';
import { QuickActionPills } from './QuickActionPills';

/** What every row of filters begins with: nothing narrowed down. */
export const RESET_PILLS = [{ value: RESET_VALUE, label: 'الكل', isFollowedByDivider: true }];

type First = 'mode' | 'size' | 'className' | 'wrapperClassName' | 'selectedValues' | 'onSelectionChange';
type Props = Pick<ComponentProps<typeof QuickActionPills>, First> & {
  /** The whole row, which draws and reads what the list below does not wait for. */
  children: ReactNode;
  /** False while the list is read for the first time: what the row reads would be in its way. */
  isListRead?: boolean;
};

/** Shows the first pills alone until the screen has been painted: they keep the place of the whole row. */
export const PillsAfterPaint = ({ children, isListRead, ...first }: Props) =>
  useIsPainted(isListRead) ? children : <QuickActionPills {...first} pills={RESET_PILLS} />;
