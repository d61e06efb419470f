import type { ComponentProps } from 'react';
import { RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { TabSwipeLockArea } from '#/components/tabs/TabSwipeLockArea';
import { useIsAtLeast } from '#/components/viewport';

type Row = ComponentProps<typeof QuickActionPills>;
export type AccountPill = Row['pills'][number];
export type ChosenPills = Pick<Row, 'selectedValues' | 'onSelectionChange'>;

/** The pills stand beside the search on wide screens, and below it on others. */
export const usePillLook = () => ({
  mode: 'scroll' as const,
  size: 'xs' as const,
  className: useIsAtLeast('xl') ? 'px-1 py-1' : 'px-edge pt-1',
});

type Props = ChosenPills & {
  label: string;
  /** The tab's name, as "lab-transactions". */
  name: string;
  pills: readonly AccountPill[];
};

/** The row of pills that filter a tab of an account. */
export const AccountPills = ({ label, name, pills, ...chosen }: Props) => (
  <TabSwipeLockArea>
    <QuickActionPills
      {...usePillLook()}
      {...chosen}
      openOnHover
      accessibilityLabel={label}
      testID={`${name}-quick-filters`}
      pills={[...RESET_PILLS, ...pills]}
    />
  </TabSwipeLockArea>
);
