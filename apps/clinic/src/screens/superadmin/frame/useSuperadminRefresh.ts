import { useManualRefresh } from '#/components/useManualRefresh';

const ALL = [['platform'], ['superadmin']] as const;

/** The button that loads a page of the console again. */
export const useSuperadminRefresh = ({
  keys = ALL,
  pullToRefresh,
}: {
  keys?: Parameters<typeof useManualRefresh>[0]['keys'];
  pullToRefresh?: boolean;
} = {}) => useManualRefresh({ keys, pullToRefresh, testID: 'superadmin-refresh-button' });
