import { useManualRefresh } from '#/components/useManualRefresh';

const ALL = [['platform'], ['superadmin']] as const;

/** Loads a page of the console again, by a button or by pulling its list. */
export const useSuperadminRefresh = ({
  keys = ALL,
  pullToRefresh,
}: {
  keys?: Parameters<typeof useManualRefresh>[0]['keys'];
  pullToRefresh?: boolean;
} = {}) => useManualRefresh({ keys, pullToRefresh, testID: 'superadmin-refresh-button' });
