import { type ComponentProps, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSystemStatus } from '#/library/data/liveQueries';
import { NonIdealState } from '../NonIdealState';
import { Spinner } from '../Spinner';
import { FirstSyncState } from './FirstSyncState';
import { useIsReadWhole } from './useIsReadWhole';

type Props = {
  /** What is listed: "المرضى". */
  name: string;
  icon: ReturnType<typeof import('../NonIdealState').stateIcon>;
  /** The state of the list's query. */
  list: { isLoading: boolean; error: unknown; reload: () => Promise<unknown> };
  /** Whether a search or filters are active. */
  isFiltered: boolean;
  onClearFilters: () => void;
  clearTestID?: string;
  /** Replaces the text and the action of the state without matches. */
  nothingFound?: Pick<ComponentProps<typeof NonIdealState>, 'title' | 'subtitle' | 'action'>;
  /** "compact" in a tab or a panel. */
  variant?: ComponentProps<typeof NonIdealState>['variant'];
  /** Shown when the clinic has no such records at all. */
  children: ReactNode;
};

/** The state of a list without rows: loading, failed, syncing, without matches, or empty. */
export const NoRows = (props: Props) => (
  <View className="flex-1 items-center justify-center px-6 py-8">
    <Content {...props} />
  </View>
);

function Content({
  name,
  icon,
  list: { isLoading, error, reload },
  isFiltered,
  onClearFilters,
  clearTestID,
  nothingFound,
  variant,
  children,
}: Props) {
  const isWhole = useIsReadWhole(useSystemStatus().isFirstSyncCompleted, reload);
  // Remembers the last result, so that a search without matches doesn't flicker while somebody goes on typing.
  const [toldWhenFiltered, setToldWhenFiltered] = useState<boolean>();
  if (!isLoading && !error && toldWhenFiltered !== isFiltered) setToldWhenFiltered(isFiltered);
  if (isLoading && (error || toldWhenFiltered !== isFiltered)) return <Spinner size="large" />;
  if (error) {
    return (
      <NonIdealState
        variant={variant}
        icon={icon}
        title={`تعذّر عرض ${name}`}
        subtitle="بياناتك محفوظة على هذا الجهاز."
        action={{ label: 'إعادة المحاولة', onPress: reload }}
      />
    );
  }
  if (!isWhole) return <FirstSyncState variant={variant} name={name} />;
  if (!isFiltered) return children;
  return <NothingFound {...{ variant, icon, onClearFilters, clearTestID }} {...nothingFound} />;
}

type NothingFoundProps = Pick<Props, 'icon' | 'onClearFilters' | 'clearTestID'> &
  Partial<Pick<ComponentProps<typeof NonIdealState>, 'variant' | 'title' | 'subtitle' | 'action'>>;

/** The state of a list whose filters or search match nothing. */
export const NothingFound = ({ onClearFilters, clearTestID, ...look }: NothingFoundProps) => (
  <NonIdealState
    title="لا نتائج مطابقة"
    subtitle="أعد البحث بكلمات أو تصفية مختلفة"
    action={{ label: 'إزالة التصفية', variant: 'link', onPress: onClearFilters, testID: clearTestID }}
    {...look}
  />
);
