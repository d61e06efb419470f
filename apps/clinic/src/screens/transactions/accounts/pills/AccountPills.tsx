import type { ComponentProps, ReactNode } from 'react';
import { PillsAfterPaint, RESET_PILLS } from '../../../../components/pills/PillsAfterPaint';
import { QuickActionPills } from '../../../../components/pills/QuickActionPills';
import { TabSwipeLockArea } from '../../../../components/tabs/TabSwipeLockArea';

type Row = ComponentProps<typeof QuickActionPills>;
export type AccountPill = Row['pills'][number];
export type ChosenPills = Pick<Row, 'selectedValues' | 'onSelectionChange'>;

const LOOK = { size: 'xs', className: 'px-4' } as const;

type Props = ChosenPills & {
  label: string;
  /** Of the tab, as in "lab-transactions". */
  name: string;
  pills: readonly AccountPill[];
};

/** All that narrows a tab of an account. */
export const AccountPills = ({ label, name, pills, ...chosen }: Props) => (
  <TabSwipeLockArea>
    <QuickActionPills
      {...LOOK}
      {...chosen}
      openOnHover
      accessibilityLabel={label}
      testID={`${name}-quick-filters`}
      pills={[...RESET_PILLS, ...pills]}
    />
  </TabSwipeLockArea>
);

/** Draws them when the list has been painted, and keeps their place until then. */
export const AccountPillsAfterPaint = (props: ChosenPills & { children: ReactNode }) => (
  <PillsAfterPaint {...LOOK} {...props} />
);
