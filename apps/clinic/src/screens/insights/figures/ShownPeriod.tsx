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

/** Of what the figures around are: clinic, currency and period. `key` is the same for the same ones. */
export const useShownPeriod = (): Shown => {
  const shown = useContext(ShownPeriodContext);
  if (!shown) throw new Error('There are figures only within a ShownPeriod');
  return shown;
};

/**
 * Gives the figures beneath what was chosen. After another choice they stay the former ones until the new ones are read:
 * then all of them change at once. They alone are drawn anew, so keep `children` the same.
 */
export function ShownPeriod({ children }: { children: ReactNode }) {
  const { organizationId } = useOrganization();
  const currency = useInsightsCurrency();
  const { start, end } = useValue(insightsOptions.dateRange);
  const key = JSON.stringify([organizationId, currency, start, end]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says when one of them is another
  const chosen = useMemo(() => ({ organizationId, currency, start, end, key }), [key]);
  const shown = useDeferredValue(chosen);
  const isOutdated = shown !== chosen;
  // Nobody must take the former figures for the new ones; what is read at once needs no sign.
  const isLate = useDebouncedValue(isOutdated, isOutdated ? PATIENCE_MS : 0);
  return (
    <ShownPeriodContext value={shown}>
      <View className={isLate ? 'opacity-50' : ''}>{children}</View>
    </ShownPeriodContext>
  );
}
