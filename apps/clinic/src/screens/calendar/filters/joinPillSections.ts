import type { ComponentProps } from 'react';
import { RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import type { QuickActionPills } from '#/components/pills/QuickActionPills';

type Pills = ComponentProps<typeof QuickActionPills>['pills'];
export type PillSection = { key: string; pills: Pills };

/** Joins the row of pills: the one that clears all filters, then the sections, with dividers between them. */
export const joinPillSections = (sections: readonly PillSection[]): Pills => {
  const shown = sections.filter(({ pills }) => pills.length > 0);
  if (shown.length === 0) return [];
  return [
    ...RESET_PILLS,
    ...shown.flatMap(({ key, pills }, index) => [...(index > 0 ? [{ kind: 'divider' as const, key }] : []), ...pills]),
  ];
};
