import type { ComponentProps } from 'react';
import { RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import type { QuickActionPills } from '#/components/pills/QuickActionPills';

type Pills = ComponentProps<typeof QuickActionPills>['pills'];
export type PillSection = { key: string; pills: Pills };

/** The whole row: the pill that clears it, then what there is to choose, each kind apart from the next. */
export const joinPillSections = (sections: readonly PillSection[]): Pills => {
  const shown = sections.filter(({ pills }) => pills.length > 0);
  if (shown.length === 0) return [];
  return [
    ...RESET_PILLS,
    ...shown.flatMap(({ key, pills }, index) => [...(index > 0 ? [{ kind: 'divider' as const, key }] : []), ...pills]),
  ];
};
