import { useManualRefresh } from '#/components/useManualRefresh';

const ALL = [['platform'], ['superadmin']] as const;

/** Asks the server again for what a page of the console shows. */
export const useSuperadminRefresh = ({
  keys = ALL,
  pullToRefresh,
}: {
  keys?: Parameters<typeof useManualRefresh>[0]['keys'];
  pullToRefresh?: boolean;
} = {}) => useManualRefresh({ keys, pullToRefresh, testID: 'superadmin-refresh-button' });
