import type { ComponentProps, ReactNode } from 'react';
import { RESET_VALUE } from '#/library/lists/selections';
import { useIsPainted } from '../useIsPainted';
import { QuickActionPills } from './QuickActionPills';

/** The pill with which rows of filters begin: it clears them. */
export const RESET_PILLS = [{ value: RESET_VALUE, label: 'الكل', isFollowedByDivider: true }];

type First = 'mode' | 'size' | 'className' | 'wrapperClassName' | 'selectedValues' | 'onSelectionChange';
type Props = Pick<ComponentProps<typeof QuickActionPills>, First> & {
  /** The whole row of filters, which renders and queries things that the list below doesn't need. */
  children: ReactNode;
  /** False while the list is loaded for the first time: the row's queries would delay it. */
  isListRead?: boolean;
};

/** Shows only the first pill until the screen has been painted; it keeps the room for the whole row. */
export const PillsAfterPaint = ({ children, isListRead, ...first }: Props) =>
  useIsPainted(isListRead) ? children : <QuickActionPills {...first} pills={RESET_PILLS} />;
