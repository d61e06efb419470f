import { type ComponentProps, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSystemStatus } from '#/library/data/liveQueries';
import { NonIdealState } from '../NonIdealState';
import { Spinner } from '../Spinner';
import { FirstSyncState } from './FirstSyncState';
import { useIsReadWhole } from './useIsReadWhole';

type Props = {
  /** What is listed, as "المرضى". */
  name: string;
  icon: ReturnType<typeof import('../NonIdealState').stateIcon>;
  /** How its rows are read. */
  list: { isLoading: boolean; error: unknown; reload: () => Promise<unknown> };
  /** Whether something narrows the list down. */
  isFiltered: boolean;
  onClearFilters: () => void;
  clearTestID?: string;
  /** Said where nothing is left of what there is, and what else to do about it than to clear the filters. */
  nothingFound?: Pick<ComponentProps<typeof NonIdealState>, 'title' | 'subtitle' | 'action'>;
  /** "compact" in a tab or a panel. */
  variant?: ComponentProps<typeof NonIdealState>['variant'];
  /** Stands there when the clinic has none at all. */
  children: ReactNode;
};

/** Says why a list shows nothing, and what to do about it. */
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
  // While somebody types on, a search without results stays one.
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

/** There are rows, but none that is asked for. */
export const NothingFound = ({ onClearFilters, clearTestID, ...look }: NothingFoundProps) => (
  <NonIdealState
    title="لا نتائج مطابقة"
    subtitle="أعد البحث بكلمات أو تصفية مختلفة"
    action={{ label: 'إزالة التصفية', variant: 'link', onPress: onClearFilters, testID: clearTestID }}
    {...look}
  />
);
