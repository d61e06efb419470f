/*
 * Shows the gate's status, the check of a domain and the blocked domains as one list, fed by two
 * queries. A query without an answer replaces the whole view, and until both have data there is
 * only a loading state. A row's menu puts its domain into `unblocked`, which mounts the form for
 * lifting the block; blocking is left to the caller through `openBlock`.
 */
import type { BlockedDomain } from '@quorvelane/superadmin-db/signUpGate';
import Funnel from 'lucide-react-native/icons/funnel';
import Plus from 'lucide-react-native/icons/plus';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { FabSlot } from '#/components/floating/FabSlot';
import { LoadingState } from '#/components/LoadingState';
import { LongList } from '#/components/lists/LongList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ClinicSectionHeader } from '../frame/ClinicSectionHeader';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { DomainChecker } from './DomainChecker';
import { DomainRow } from './DomainRow';
import { useBlockedDomains, useSignupGateStatus } from './gateData';
import { StatusCard } from './StatusCard';
import { UnblockDomainFormLayer } from './UnblockDomainFormLayer';

const LIST = 'blocked-domains';
/**
 * Created once, outside the component, so that every render passes the same icon.
 */
const nothing = stateIcon(Funnel);
/**
 * The domain is the row's identity, so the list relies on each one occurring once.
 */
const keyOf = ({ domain }: BlockedDomain) => domain;

type Props = {
  canUpdate: boolean;
  openBlock: () => void;
  refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'onRefresh' | 'isRefreshing'>;
};

/** The gate's status, a check of single domains, and the list of those that operators blocked. */
export function GateManager({ canUpdate, openBlock, refresh }: Props) {
  const status = useSignupGateStatus(true);
  const domains = useBlockedDomains(true);
  // The domain whose block is to be lifted; undefined while no form is open. The form is mounted
  // only while this is set, so its state does not carry over from one domain to the next.
  const [unblocked, setUnblocked] = useState<string>();
  // Changes only with `canUpdate`, since the state setter stays the same between renders. The
  // first row has index 0 and is 'even'.
  const renderItem = useCallback(
    ({ item, index }: { item: BlockedDomain; index: number }) => (
      <DomainRow row={item} variant={index % 2 ? 'odd' : 'even'} canUpdate={canUpdate} onRemove={setUnblocked} />
    ),
    [canUpdate],
  );
  // If both queries are unanswered, the status is the one reported, as it comes first.
  const unanswered = [status, domains].find(isUnansweredQuery);
  if (unanswered) {
    // The retry is the page's own refresh instead of the single query's refetch, so it does the
    // same as refreshing by hand.
    return <NoAnswerState query={{ ...unanswered, refetch: refresh.onRefresh }} title="تعذّر عرض بوّابة التسجيل" />;
  }
  // Comes after the check above: a query that failed without data would otherwise look as if it
  // were still loading.
  if (!status.data || !domains.data) return <LoadingState />;
  // The outer `data` is the query's, the inner one holds the rows. With no rows the header stays,
  // so domains can still be checked, and the footer explains the empty list.
  const rows = domains.data.data;
  return (
    <View className="min-h-0 flex-1">
      <LongList
        placeKey={LIST}
        listKey={LIST}
        rows={rows}
        keyOf={keyOf}
        renderItem={renderItem}
        {...refresh}
        header={
          <>
            <StatusCard status={status.data} canUpdate={canUpdate} />
            <View className="border-outline-200 border-t">
              <DomainChecker />
            </View>
            <ClinicSectionHeader title="النطاقات المحظورة يدويًا" />
          </>
        }
        footer={
          rows.length === 0 && (
            <View className="items-center px-6 py-10">
              <NonIdealState
                variant="compact"
                icon={nothing}
                title="لا توجد نطاقات محظورة يدويًا"
                subtitle={
                  canUpdate
                    ? 'القائمة المدمجة تعمل دائمًا — أضف هنا ما يظهر أثناء موجة تسجيل'
                    : 'القائمة المدمجة تعمل دائمًا'
                }
                action={canUpdate ? { label: 'حظر نطاق', icon: Plus, onPress: openBlock } : undefined}
              />
            </View>
          )
        }
        testID={LIST}
      />
      <FabSlot />
      {unblocked !== undefined && (
        <UnblockDomainFormLayer domain={unblocked} isOpen onClose={() => setUnblocked(undefined)} />
      )}
    </View>
  );
}
