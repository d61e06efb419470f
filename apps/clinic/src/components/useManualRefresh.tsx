import { useValue } from '@legendapp/state/react';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { type ReactElement, useCallback, useState } from 'react';
import { RefreshControl, type RefreshControlProps } from 'react-native';
import { isTrulyOffline$ } from '../library/session/offline';
import { queryClient } from '../library/signedIn/queryClient';
import { Button, ButtonIcon } from './Button';
import { usePullsToRefresh } from './lists/usePullsToRefresh';

type Options = {
  /** All queries whose keys begin with one of these. */
  keys: readonly (readonly string[])[];
  /** Where fingers can pull a list down, that takes the button's place. */
  pullToRefresh?: boolean;
  testID?: string;
};

/**
 * Lets people refetch data of the server that isn't updated live.
 *
 *     const { headerButton } = useManualRefresh({ keys: [['support']] });
 */
export const useManualRefresh = ({ keys, pullToRefresh = false, testID }: Options) => {
  const isPulled = usePullsToRefresh() && pullToRefresh;
  const isOffline = useValue(isTrulyOffline$);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const prefixes = JSON.stringify(keys);
  const onRefresh = useCallback(async () => {
    setIsRefreshing(true);
    const queryKeys: string[][] = JSON.parse(prefixes);
    await Promise.allSettled(queryKeys.map((queryKey) => queryClient.refetchQueries({ queryKey })));
    setIsRefreshing(false);
  }, [prefixes]);

  const headerButton = isPulled ? undefined : (
    <Button
      variant="outline"
      size="sm"
      aria-label="تحديث"
      testID={testID}
      isLoading={isRefreshing}
      isDisabled={isOffline}
      onPress={onRefresh}
      className="w-9 px-0"
    >
      <ButtonIcon as={RefreshCw} />
    </Button>
  );
  const refreshControl: ReactElement<RefreshControlProps> | undefined = isPulled ? (
    <RefreshControl refreshing={isRefreshing} onRefresh={onRefresh} />
  ) : undefined;
  return { onRefresh, isRefreshing, headerButton, refreshControl };
};
