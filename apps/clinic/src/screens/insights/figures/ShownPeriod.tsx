import { useValue } from '@legendapp/state/react';
import { createContext, type ReactNode, useContext, useDeferredValue, useMemo } from 'react';
import { View } from 'react-native';
import { useDebouncedValue } from '#/library/lists/paging/useDebouncedValue';
import { useOrganization } from '#/library/user/organizationContext';
import { insightsOptions } from '../insightsOptions';
import type { DateRange } from '../period/periodRanges';
import { useInsightsCurrency } from '../useInsightsCurrency';

const PATIENCE_MS = 300;

type Shown = DateRange & { organizationId: string; currency: string; key: string };

const ShownPeriodContext = createContext<Shown | null>(null);

/** The clinic, currency and period of the figures on the screen. `key` identifies all of them together. */
export const useShownPeriod = (): Shown => {
  const shown = useContext(ShownPeriodContext);
  if (!shown) throw new Error('There are figures only within a ShownPeriod');
  return shown;
};

/**
 * Tells the figures within which clinic, currency and period to show. After another choice the former figures stay
 * until the new ones are read; then all change at once. Keep `children` the same element, so that nothing but the
 * figures renders again.
 */
export function ShownPeriod({ children }: { children: ReactNode }) {
  const { organizationId } = useOrganization();
  const currency = useInsightsCurrency();
  const { start, end } = useValue(insightsOptions.dateRange);
  const key = JSON.stringify([organizationId, currency, start, end]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key changes with each of them
  const chosen = useMemo(() => ({ organizationId, currency, start, end, key }), [key]);
  const shown = useDeferredValue(chosen);
  const isOutdated = shown !== chosen;
  // Former figures are dimmed, so that nobody takes them for the new ones, unless those are read at once.
  const isLate = useDebouncedValue(isOutdated, isOutdated ? PATIENCE_MS : 0);
  return (
    <ShownPeriodContext value={shown}>
      <View className={isLate ? 'opacity-50' : ''}>{children}</View>
    </ShownPeriodContext>
  );
}
